const {join} = require('node:path')
const {getDefaultConfig} = require('expo/metro-config')

// In a browser each import() creates a chunk. Code that two chunks share moves to the entry bundle and delays the first screen: check with "npm run bench".
const config = getDefaultConfig(__dirname)

// Evaluates a module when it is first used, not when the application starts. The imports of these files are evaluated with them, when the show page is
// preloaded, so that it opens faster. More files would need more memory on Home.
const eager = ['ShowScreen.tsx', 'ShowPage.tsx'].map(file => [join(__dirname, 'src/shows', file), true])
const inlineRequires = {blockList: Object.fromEntries(eager)}
config.transformer.getTransformOptions = async () => ({transform: {experimentalImportSupport: true, inlineRequires}})

module.exports = config
