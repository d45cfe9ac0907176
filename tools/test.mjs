// All that a change must pass. The unit tests and the journeys come last, in one run, so that the log ends with their count.
import {spawn} from 'node:child_process'
import {exportBundles} from './bundles.mjs'
import {quickSteps} from './check.mjs'
import {bin, chromium, install, root, step} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
const quick = await quickSteps()
const web = await step('bundle for the browser', () => exportBundles('web', ['web']))
const phones = await step('bundles for Android and iOS', () => exportBundles('phones', ['android', 'ios']))
if (!web) process.exit(1)
const tests = spawn(bin('vitest'), ['run', ...process.argv.slice(2)], {cwd: root, stdio: 'inherit'})
tests.once('exit', code => process.exit(quick && phones ? (code ?? 1) : 1))
