module.exports = api => {
  const isWeb = api.caller(caller => caller?.platform === 'web')
  if (!isWeb) return {presets: ['babel-preset-expo']}
  // By default the worklets plugin also embeds the source of each worklet as a string. Only phones need it, and it is a third of the show page's chunk.
  return {
    presets: [['babel-preset-expo', {worklets: false, reanimated: false}]],
    plugins: [['react-native-worklets/plugin', {omitNativeOnlyData: true}]],
  }
}
