const {getDefaultConfig} = require('expo/metro-config')

// In a browser each import() creates a chunk. Code that two chunks share moves to the entry bundle and delays the first screen: check with "npm run bench".
const config = getDefaultConfig(__dirname)
// Evaluates a module when it is first used, not when the application starts.
config.transformer.getTransformOptions = async () => ({transform: {experimentalImportSupport: true, inlineRequires: true}})

module.exports = config
