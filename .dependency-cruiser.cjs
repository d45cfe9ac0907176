const own = process.env.PLATFORM === 'web' ? ['.web.ts', '.web.tsx'] : []
const GROUND = '^src/(platform|core|data|navigation|assets)/'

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
      'The platform layer is the lowest floor, beside core/order/, which imports nothing but the clock. Hand in what it needs through `configure`.',
      {path: '^src/platform/'},
      {path: '^src/', pathNot: ['^src/(platform|core/order)/', TESTING]},
    ),
    no(
      'kit',
      'A browser lacks this kit, or it behaves differently there. Go through the facility in src/platform/.',
      {path: '^src/', pathNot: '^src/platform/'},
      {path: `node_modules/(${KITS})/`},
    ),
    no(
      'ground',
      'Everybody stands on core, data and navigation, so they import no feature. Move the piece down, or let the feature hand it in.',
      {path: '^src/(core|data|navigation)/'},
      {path: '^src/', pathNot: [GROUND, TESTING]},
    ),
    no(
      'design',
      'A button knows no episode. What does belongs to design/catalogue/.',
      {path: '^src/design/(?!catalogue/)'},
      {path: '^src/', pathNot: [GROUND, '^src/design/(?!catalogue/)']},
    ),
    no(
      'foreign-view',
      'What two folders draw moves to design/catalogue/.',
      {path: '^src/([^/]+)/', pathNot: '^src/shell/'},
      {path: '^src/.*\\.tsx$', pathNot: ['^src/$1/', '^src/(platform|design|playback)/']},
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
      'Navigators import all screens. Go to a screen by its name in navigation/screens.ts.',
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
