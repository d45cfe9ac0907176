const own = process.env.PLATFORM === 'web' ? ['.web.ts', '.web.tsx'] : []
const GROUND = '^src/(platform|core|data|navigation|assets)/'

// Outside kits that a browser lacks or that behave differently there: everybody else goes through src/platform/.
const KITS = [
  'aws-amplify',
  '@aws-amplify/[^/]+',
  'react-native-get-random-values',
  'hls\\.js',
  '@react-native-async-storage/async-storage',
  '@react-native-community/(netinfo|datetimepicker|slider)',
  '@amplitude/[^/]+',
  '@react-native-google-signin/[^/]+',
  '@invertase/[^/]+',
  'react-native-google-cast',
  'expo-(video|secure-store|file-system|device|application|localization|screen-orientation|sensors|keep-awake|notifications|splash-screen|linking|web-browser|auth-session|crypto|apple-authentication|sharing|store-review|image)',
].join('|')

const no = (name, from, to) => ({name, severity: 'error', from, to})

module.exports = {
  forbidden: [
    no('cycle', {}, {circular: true}),
    no('logic-to-view', {path: '^src/.*\\.ts$'}, {path: '^src/.*\\.tsx$'}),
    no('platform', {path: '^src/platform/'}, {path: '^src/', pathNot: '^src/platform/'}),
    no('kit', {path: '^src/', pathNot: '^src/platform/'}, {path: `node_modules/(${KITS})/`}),
    no('ground', {path: '^src/(core|data|navigation)/'}, {path: '^src/', pathNot: GROUND}),
    no('design', {path: '^src/design/(?!catalogue/)'}, {path: '^src/', pathNot: [GROUND, '^src/design/(?!catalogue/)']}),
    no('foreign-view', {path: '^src/([^/]+)/', pathNot: '^src/shell/'}, {path: '^src/.*\\.tsx$', pathNot: ['^src/$1/', '^src/(platform|design|playback)/']}),
    no('slice', {path: '^src/data/store/slices/'}, {path: '^src/', pathNot: '^src/(data/(store/slices|content)/|core/(names/|config/defaults\\.ts))'}),
    no('store-object', {path: '^src/', pathNot: '^src/(shell|car)/'}, {path: '^src/data/store/store\\.ts$'}),
    no('navigator', {path: '^src/', pathNot: '^src/shell/'}, {path: '/\\w+Navigator\\.tsx$'}),
    no('index-file', {}, {path: '^src/.*/index\\.tsx?$'}),
    no('separate', {path: '^(backend|e2e)/'}, {path: '^src/', pathNot: '^src/data/graphql/documents/'}),
  ],
  options: {
    doNotFollow: {path: 'node_modules'},
    tsConfig: {fileName: 'tsconfig.json'},
    enhancedResolveOptions: {extensions: [...own, '.ts', '.tsx', '.js', '.json']},
  },
}
