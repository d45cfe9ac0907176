const own = process.env.PLATFORM === 'web' ? ['.web.ts', '.web.tsx'] : []

// Packages that don't exist in browsers, or behave differently there.
const NATIVE_SDKS = [
  'hls\\.js',
  '@react-native-async-storage/async-storage',
  '@react-native-community/(netinfo|datetimepicker|slider)',
  '@amplitude/[^/]+',
  '@react-native-google-signin/[^/]+',
  '@invertase/[^/]+',
  'react-native-google-cast',
  'react-native-svg',
  'expo-(video|secure-store|file-system|device|application|localization|screen-orientation|sensors|keep-awake|notifications|splash-screen|linking|web-browser|crypto|apple-authentication|sharing|store-review|image)',
].join('|')

const TESTING = '^src/testing/'

/** The comment is printed with each violation and says what to do instead. */
const no = (name, comment, from, to) => ({name, comment, severity: 'error', from, to})

module.exports = {
  forbidden: [
    no('cycle', 'With circular imports the load order decides what is `undefined`. Move the shared part into its own file.', {}, {circular: true}),
    no(
      'logic-to-view',
      'Logic must be testable without rendering. Pass the view as a parameter, or show a dialog by its name (data/modal/notices.ts).',
      {path: '^src/.*\\.ts$'},
      {path: '^src/.*\\.tsx$'},
    ),
    no(
      'platform',
      'platform/ is the lowest layer and imports no other folder. Pass what it needs to `configure`.',
      {path: '^src/platform/'},
      {path: '^src/', pathNot: ['^src/platform/', TESTING]},
    ),
    no(
      'core',
      'core/ knows neither the store nor the user. Code that needs them belongs in data/ or in a feature.',
      {path: '^src/core/'},
      {path: '^src/', pathNot: ['^src/(platform|core|assets)/', TESTING]},
    ),
    no(
      'native-sdk',
      'Browsers don’t have this package, or it behaves differently there. Use or add an interface in src/platform/.',
      {path: '^src/', pathNot: '^src/platform/'},
      {path: `node_modules/(${NATIVE_SDKS})/`},
    ),
    no(
      'data',
      'data/ is a lower layer than navigation and screens. Move the shared code to data/, or pass it as a parameter.',
      {path: '^src/data/'},
      {path: '^src/', pathNot: ['^src/(platform|core|data|assets)/', TESTING]},
    ),
    no(
      'navigation',
      'Every feature imports navigation/, so it imports no feature. Move the shared code to a lower layer, or pass it as a parameter.',
      {path: '^src/navigation/'},
      {path: '^src/', pathNot: ['^src/(platform|core|data|navigation|assets)/', TESTING]},
    ),
    no(
      'design',
      'The design system doesn’t know what an episode is. Components that do belong in catalogue/.',
      {path: '^src/design/'},
      {path: '^src/', pathNot: '^src/(platform|core|data|navigation|assets|design)/'},
    ),
    no(
      'playback',
      'Every screen imports playback/, so it imports no screen. Show a dialog by its name (data/modal/notices.ts).',
      {path: '^src/playback/'},
      {path: '^src/(catalogue|home|shows|search|settings|car|playerScreens|shell)/'},
    ),
    no(
      'foreign-view',
      'Move a component that two features render to catalogue/, or to design/ if it knows nothing about episodes and shows.',
      {path: '^src/([^/]+)/', pathNot: '^src/shell/'},
      {path: '^src/.*\\.tsx$', pathNot: ['^src/$1/', '^src/(platform|design|catalogue|playback)/']},
    ),
    no(
      'slice',
      'Slices are pure. Side effects belong in an action of the feature.',
      {path: '^src/data/store/slices/'},
      {path: '^src/', pathNot: '^src/(data/(store/slices|content)/|core/(names/|config/defaults\\.ts))'},
    ),
    no(
      'stored-key',
      'Each stored key declares what a sign-out does to it, in core/storage/keys.ts. Read and write it with core/storage/storage.ts.',
      {path: '^src/', pathNot: ['^src/(platform|core/storage)/', '\\.test\\.ts$', TESTING]},
      {path: '^src/platform/keyValue/'},
    ),
    no(
      'store-object',
      'Actions get `dispatch` and `getState`. Components use the hooks in data/store/hooks.ts.',
      {path: '^src/', pathNot: '^src/(shell|car)/'},
      {path: '^src/data/store/store\\.ts$'},
    ),
    no(
      'navigator',
      'Navigators import all screens. Navigate by the screen’s name in data/screens.ts.',
      {path: '^src/', pathNot: '^src/shell/'},
      {path: '/\\w+Navigator\\.tsx$'},
    ),
    no('test-only', 'src/testing/ contains fakes for tests.', {path: '^(src/|index)', pathNot: ['\\.test\\.ts$', TESTING]}, {path: TESTING}),
    no('index-file', 'An index file couples files that are unrelated. Import the file itself.', {}, {path: '^src/.*/index\\.tsx?$'}),
    no(
      'separate',
      'The back end and the end-to-end tests only know the app’s requests and its screen.',
      {path: '^(backend|e2e)/'},
      {path: '^src/', pathNot: '^src/data/graphql/documents/'},
    ),
  ],
  options: {
    doNotFollow: {path: 'node_modules'},
    tsConfig: {fileName: 'tsconfig.json'},
    enhancedResolveOptions: {extensions: [...own, '.ts', '.tsx', '.js', '.json']},
  },
}
