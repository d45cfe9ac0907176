const {getDefaultConfig} = require('expo/metro-config')

// In a browser each import() creates a chunk. Code that two chunks share moves to the entry bundle and delays the first screen: check with "npm run bench".
const config = getDefaultConfig(__dirname)

// Evaluates a module when it is first used, not when the application starts. Except for the show page and the animation library, which only this page
// uses: they are evaluated when the page is preloaded, so that it opens faster.
const EAGER = /src.shows.Show(Screen|Page)\.tsx$|node_modules.react-native-(reanimated|worklets)\b/
const inlineRequires = {blockList: new Proxy({}, {has: (_, path) => EAGER.test(path)})}
config.transformer.getTransformOptions = async () => ({transform: {experimentalImportSupport: true, inlineRequires}})

module.exports = config
