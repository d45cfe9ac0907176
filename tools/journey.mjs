// Runs single end-to-end tests on an up-to-date bundle: npm run journey -- search player. The arguments are parts of file names; -t "..." filters
// by title. "npm run phone -- ..." runs them on the bundles for Android and iOS instead of in a browser.
import {bin, chromium, install, start} from './steps.mjs'

const onPhones = process.argv[2] === '--phones'
const words = process.argv.slice(onPhones ? 3 : 2)

await install()
if (!onPhones) process.env.CHROMIUM = await chromium()
start(bin('vitest'), ['run', '--project', onPhones ? 'phones' : 'journeys', ...words], {stdio: ['ignore', 'inherit', 'inherit']}).once('exit', code =>
  process.exit(code ?? 1),
)
