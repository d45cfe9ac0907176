// Runs all checks and tests. Unit and end-to-end tests run last and together, so that the log ends with their total.
import {compileWithHermes, freshPages, freshPhones} from './bundles.mjs'
import {quickSteps} from './check.mjs'
import {bin, chromium, install, start, step} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
const quick = await quickSteps()
const built = await Promise.all([freshPages(), freshPhones()])
if (!built.every(Boolean)) process.exit(1)
const compiled = await step('compiling the phone bundles with Hermes', compileWithHermes)
const tests = start(bin('vitest'), ['run', ...process.argv.slice(2)], {stdio: ['ignore', 'inherit', 'inherit']})
tests.once('exit', code => process.exit(quick && compiled ? (code ?? 1) : 1))
