// Benchmarks the application against an empty page on the same stack. Arguments select benchmarks: npm run bench -- start
import {exportBundles, exportPage, freshPhones} from './bundles.mjs'
import {chromium, exitWithError, install, loadSettings, step} from './steps.mjs'

// Each one is a file in the folder "bench".
const benchmarks = {
  start: 'Start',
  startOnPhones: 'Start on phones',
  player: 'Player',
  casting: 'Casting',
  cars: 'Cars',
  shows: 'Shows',
  search: 'Search',
  data: 'Data',
  backEnd: 'Back end',
}

const named = process.argv.slice(2)
const unknown = named.filter(name => !(name in benchmarks))
if (unknown.length > 0) exitWithError(`There is no benchmark ${unknown.join(', ')}: choose from ${Object.keys(benchmarks).join(', ')}.`)

await install()
loadSettings()
process.env.CHROMIUM = await chromium()
const built =
  (await step('bundle for the browser', () => exportBundles('web', ['web']))) &&
  (await step('the empty page', () => exportPage('bare', 'tools/bench/bare.tsx', 'tools/bench/bare.html'))) &&
  (await step('the cache benchmark', () => exportPage('reading', 'tools/bench/reading.ts', 'tools/bench/bare.html'))) &&
  (await freshPhones())
if (!built) process.exit(1)

const {tsImport} = await import('tsx/esm/api')
const {createWorld, home, hostRules, openDevice} = await tsImport('../e2e/support/world.ts', import.meta.url)
const {servePages} = await tsImport('../e2e/support/pages.ts', import.meta.url)
const {openSignedIn} = await tsImport('../e2e/support/signIn.ts', import.meta.url)
const world = {...(await createWorld()), home, hostRules, servePages, openDevice, openSignedIn}
for (const name of named.length > 0 ? named : Object.keys(benchmarks)) {
  const {measure} = await import(`./bench/${name}.mjs`)
  console.log(`\n${benchmarks[name]}`)
  await measure(world)
}
await world.browser.close()
process.exit(0)
