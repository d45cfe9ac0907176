// How the application does beside a bare page on the same stack.
import {spawn} from 'node:child_process'
import {exportBundles, exportPage} from './bundles.mjs'
import {chromium, install, root, step} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
const built =
  (await step('bundle for the browser', () => exportBundles('web', ['web']))) &&
  (await step('the bare page', () => exportPage('bare', 'tools/bench/bare.tsx', 'tools/bench/bare.html')))
if (!built) process.exit(1)
spawn('node', ['--import', 'tsx', 'tools/bench/run.ts'], {cwd: root, stdio: 'inherit'}).once('exit', code => process.exit(code ?? 1))
