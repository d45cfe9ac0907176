const own = process.env.PLATFORM === 'web' ? ['.web.ts', '.web.tsx'] : []

// Outside kits that a browser lacks or that behave differently there: everybody else goes through src/platform/.
const KITS = [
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

/** `comment` is printed with each violation: what to do instead. */
const no = (name, comment, from, to) => ({name, comment, severity: 'error', from, to})

module.exports = {
  forbidden: [
    no(
      'cycle',
      'Files that import each other in a circle are undefined for one another while they load. Move the piece they share into a file of its own.',
      {},
      {circular: true},
    ),
    no(
      'logic-to-view',
      'Logic stays testable without a screen. Hand the view in, or name a notice (data/modal/notices.ts).',
      {path: '^src/.*\\.ts$'},
      {path: '^src/.*\\.tsx$'},
    ),
    no(
      'platform',
      'platform/ is the lowest layer and needs nothing of ours. Pass in what it needs through `configure`.',
      {path: '^src/platform/'},
      {path: '^src/', pathNot: ['^src/platform/', TESTING]},
    ),
    no(
      'core',
      'core/ knows neither the store nor the user, so everything else can rely on it. What needs them belongs to data/ or to a feature.',
      {path: '^src/core/'},
      {path: '^src/', pathNot: ['^src/(platform|core|assets)/', TESTING]},
    ),
    no(
      'kit',
      'A browser lacks this kit, or it behaves differently there. Go through the facility in src/platform/.',
      {path: '^src/', pathNot: '^src/platform/'},
      {path: `node_modules/(${KITS})/`},
    ),
    no(
      'data',
      'data/ comes before navigation and screens. Move the shared piece down, or let the feature pass it in.',
      {path: '^src/data/'},
      {path: '^src/', pathNot: ['^src/(platform|core|data|assets)/', TESTING]},
    ),
    no(
      'navigation',
      'Every feature uses navigation/, so it imports none. Move the shared piece down, or let the feature pass it in.',
      {path: '^src/navigation/'},
      {path: '^src/', pathNot: ['^src/(platform|core|data|navigation|assets)/', TESTING]},
    ),
    no(
      'design',
      'A button knows no episode and plays none. What does belongs to catalogue/.',
      {path: '^src/design/'},
      {path: '^src/', pathNot: '^src/(platform|core|data|navigation|assets|design)/'},
    ),
    no(
      'playback',
      'Every screen plays episodes, so playback/ imports no screen. Name a notice (data/modal/notices.ts) to show something.',
      {path: '^src/playback/'},
      {path: '^src/(catalogue|home|shows|search|settings|car|playerScreens|shell)/'},
    ),
    no(
      'foreign-view',
      'A view that two folders render moves to catalogue/.',
      {path: '^src/([^/]+)/', pathNot: '^src/shell/'},
      {path: '^src/.*\\.tsx$', pathNot: ['^src/$1/', '^src/(platform|design|catalogue|playback)/']},
    ),
    no(
      'slice',
      'Slices are pure. Effects live in an action beside the feature.',
      {path: '^src/data/store/slices/'},
      {path: '^src/', pathNot: '^src/(data/(store/slices|content)/|core/(names/|config/defaults\\.ts))'},
    ),
    no(
      'stored-key',
      'A stored key says whose it is: declare it in core/storage/keys.ts, and read and write it through core/storage/storage.ts.',
      {path: '^src/', pathNot: ['^src/(platform|core/storage)/', '\\.test\\.ts$', TESTING]},
      {path: '^src/platform/keyValue/'},
    ),
    no(
      'store-object',
      'Actions have dispatch and getState, components the hooks of data/store/hooks.ts.',
      {path: '^src/', pathNot: '^src/(shell|car)/'},
      {path: '^src/data/store/store\\.ts$'},
    ),
    no(
      'navigator',
      'Navigators import all screens. Go to a screen by its name in data/screens.ts.',
      {path: '^src/', pathNot: '^src/shell/'},
      {path: '/\\w+Navigator\\.tsx$'},
    ),
    no('test-only', 'Fakes are for tests.', {path: '^(src/|index)', pathNot: ['\\.test\\.ts$', TESTING]}, {path: TESTING}),
    no('index-file', 'An index file joins files that have nothing to do with each other. Import the file itself.', {}, {path: '^src/.*/index\\.tsx?$'}),
    no(
      'separate',
      'Back end and journeys meet the application on the wire.',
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
