// Builds and serves the gallery of the design system.
import {exportPage} from './bundles.mjs'
import {exitWithError, install, portIsFree, step} from './steps.mjs'

const port = Number(process.env.PORT ?? 8082)

await install()
if (!(await portIsFree(port))) exitWithError(`Port ${port} is taken. Name another one: PORT=8083 npm run gallery`)
if (!(await step('building the gallery', () => exportPage('gallery', 'gallery/index.tsx', 'gallery/index.html')))) process.exit(1)

const {tsImport} = await import('tsx/esm/api')
const {servePages} = await tsImport('../e2e/support/pages.ts', import.meta.url)
await servePages(port)
console.log(`
  All pieces   http://localhost:${port}/gallery/
  one chapter  ?section=tokens, icons, logos, content, forms, dialogs, episode, downloads, player or catalogue
  the phone    &font=1.5 (or 2), &bold=1, &os=ios

  Ctrl+C ends it.`)
