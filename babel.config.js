module.exports = api => {
  const isWeb = api.caller(caller => caller?.platform === 'web')
  if (!isWeb) return {presets: ['babel-preset-expo']}
  // The preset's own step for worklets repeats each function as a text, which only phones need: a third of the page of a show.
  return {
    presets: [['babel-preset-expo', {worklets: false, reanimated: false}]],
    plugins: [['react-native-worklets/plugin', {omitNativeOnlyData: true}]],
  }
}
