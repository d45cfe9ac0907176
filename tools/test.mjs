// All that a change must pass. The unit tests and the journeys come last, in one run, so that the log ends with their count.
import {compilePhones, freshPages, freshPhones} from './bundles.mjs'
import {quickSteps} from './check.mjs'
import {bin, chromium, install, start, step} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
const quick = await quickSteps()
const built = await Promise.all([freshPages(), freshPhones()])
if (!built.every(Boolean)) process.exit(1)
const compiled = await step("the phones' engine takes the bundles", compilePhones)
const tests = start(bin('vitest'), ['run', ...process.argv.slice(2)], {stdio: ['ignore', 'inherit', 'inherit']})
tests.once('exit', code => process.exit(quick && compiled ? (code ?? 1) : 1))
