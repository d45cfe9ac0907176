const {getDefaultConfig} = require('expo/metro-config')

// In a browser each import() makes a file of its own. What two such files share is sent with the first one, before any screen: check with "npm run bench".
const config = getDefaultConfig(__dirname)
// A module runs when something of it is first used, not when the application starts.
config.transformer.getTransformOptions = async () => ({transform: {experimentalImportSupport: true, inlineRequires: true}})

module.exports = config
