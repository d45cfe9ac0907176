// Single journeys, on a fresh bundle: npm run journey -- follow player. The words are parts of file names; -t "..." picks by title.
import {bin, chromium, install, start} from './steps.mjs'

await install()
process.env.CHROMIUM = await chromium()
start(bin('vitest'), ['run', '--project', 'journeys', ...process.argv.slice(2)], {stdio: ['ignore', 'inherit', 'inherit']}).once('exit', code =>
  process.exit(code ?? 1),
)
