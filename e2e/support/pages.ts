import {createReadStream, existsSync, readFileSync, statSync} from 'node:fs'
import {createServer} from 'node:http'
import type {AddressInfo} from 'node:net'
import {extname, join, normalize} from 'node:path'
import {fileURLToPath} from 'node:url'

const built = fileURLToPath(new URL('../../.build/web/', import.meta.url))
const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.css': 'text/css',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
}

/** Serves the production build and inserts `head` into each page. Resolves to the port. */
export function servePages(port = 0, head = ''): Promise<number> {
  if (!existsSync(built)) throw new Error('There is no bundle to show: "npm test" builds them all.')
  const server = createServer((request, response) => {
    const path = normalize(decodeURIComponent(new URL(request.url ?? '/', 'http://localhost').pathname))
    const requested = join(built, path)
    const file = existsSync(requested) && statSync(requested).isDirectory() ? join(requested, 'index.html') : requested
    if (!file.startsWith(built) || !existsSync(file)) {
      response.writeHead(404).end()
      return
    }
    if (file.endsWith('.html')) {
      response.writeHead(200, {'content-type': contentTypes['.html'], 'cache-control': 'no-cache'})
      response.end(readFileSync(file, 'utf8').replace('<head>', `<head>${head}`))
      return
    }
    const contentType = contentTypes[extname(file)] ?? 'application/octet-stream'
    response.writeHead(200, {'content-type': contentType, 'content-length': statSync(file).size, 'cache-control': 'max-age=31536000'})
    createReadStream(file).pipe(response)
  })
  return new Promise(resolve => server.listen(port, '127.0.0.1', () => resolve((server.address() as AddressInfo).port)))
}
