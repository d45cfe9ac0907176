// "npm run gallery" builds the design system's gallery and shows it. "node tools/gallery.mjs build" only builds it, beside the application's bundle.
import {cpSync, createReadStream, existsSync, rmSync} from 'node:fs'
import {createServer} from 'node:http'
import {extname, join, normalize} from 'node:path'
import {exportPage} from './bundles.mjs'
import {folder, giveUp, install, portIsFree, step} from './steps.mjs'

const port = Number(process.env.PORT ?? 8082)
const site = folder('web')

await install()
const built = await step('building the gallery', async () => {
  const made = await exportPage('gallery', 'gallery/index.tsx', 'gallery/index.html')
  // The script looks for its pictures and typefaces at the root of the site.
  const assets = join(site, 'gallery', 'assets')
  if (made.code === 0 && existsSync(assets)) {
    cpSync(assets, join(site, 'assets'), {recursive: true})
    rmSync(assets, {recursive: true})
  }
  return made
})
if (!built) process.exit(1)

if (process.argv[2] !== 'build') {
  if (!(await portIsFree(port))) giveUp(`Port ${port} is taken. Name another one: PORT=8083 npm run gallery`)
  const kinds = {'.html': 'text/html; charset=utf-8', '.js': 'text/javascript; charset=utf-8'}
  createServer((request, response) => {
    const path = normalize(new URL(request.url, 'http://localhost').pathname)
    const file = join(site, path.endsWith('/') ? `${path}index.html` : path)
    if (!existsSync(file)) return response.writeHead(404).end()
    response.writeHead(200, {'content-type': kinds[extname(file)] ?? 'application/octet-stream'})
    createReadStream(file).pipe(response)
  }).listen(port, 'localhost', () => {
    console.log(`
  All pieces   http://localhost:${port}/gallery/
  one chapter  ?section=tokens, icons, logos, content, forms, dialogs, episode or catalogue
  the phone    &font=1.5 (or 2), &bold=1, &os=ios

  Ctrl+C ends it.`)
  })
}
