// Single journeys, on a fresh bundle: npm run journey -- search player. The words are parts of file names; -t "..." picks by title.
// With "npm run phone -- ..." they run on the bundles for Android and iOS instead of a browser.
import {bin, chromium, install, start} from './steps.mjs'

const onPhones = process.argv[2] === '--phones'
const words = process.argv.slice(onPhones ? 3 : 2)

await install()
if (!onPhones) process.env.CHROMIUM = await chromium()
start(bin('vitest'), ['run', '--project', onPhones ? 'phones' : 'journeys', ...words], {stdio: ['ignore', 'inherit', 'inherit']}).once('exit', code =>
  process.exit(code ?? 1),
)
