// All that a change must pass. The unit tests and the journeys come last, in one run, so that the log ends with their count.
import {exportBundles, exportPage} from './bundles.mjs'
import {quickSteps} from './check.mjs'
import {bin, chromium, install, start, step} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
const quick = await quickSteps()
const web = await step('bundle for the browser', () => exportBundles('web', ['web']))
const phones = await step('bundles for Android and iOS', () => exportBundles('phones', ['android', 'ios']))
const gallery = await step('gallery', () => exportPage('gallery', 'gallery/index.tsx', 'gallery/index.html'))
const data = await step('page of the data layer', () => exportPage('data', 'gallery/data/index.tsx', 'gallery/data/index.html'))
if (!web || !gallery || !data) process.exit(1)
const tests = start(bin('vitest'), ['run', ...process.argv.slice(2)], {stdio: ['ignore', 'inherit', 'inherit']})
tests.once('exit', code => process.exit(quick && phones ? (code ?? 1) : 1))
