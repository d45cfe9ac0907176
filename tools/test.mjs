// All that a change must pass. The unit tests and the journeys come last, in one run, so that the log ends with their count.
import {exportBundles, freshPages} from './bundles.mjs'
import {quickSteps} from './check.mjs'
import {bin, chromium, install, start, step} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
const quick = await quickSteps()
if (!(await freshPages())) process.exit(1)
const phones = await step('bundles for Android and iOS', () => exportBundles('phones', ['android', 'ios']))
const tests = start(bin('vitest'), ['run', ...process.argv.slice(2)], {stdio: ['ignore', 'inherit', 'inherit']})
tests.once('exit', code => process.exit(quick && phones ? (code ?? 1) : 1))
