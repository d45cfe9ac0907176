import {configuration, region} from '../seed/documents.ts'
import {escapeMarkup} from './artwork/lettering.ts'
import {type Controls, type Service, sendJson} from './http.ts'
import {sendPage} from './page.ts'

// Remote configuration, region configuration, and the web pages that both of them and the application link to.

const seeded = {'/config/settings.json': configuration, '/region/configs/region-configs.json': region}
const replaced = new Map<string, unknown>()

export const documents: Service = call => {
  const {pathname} = call.url
  if (call.method !== 'GET' && call.method !== 'HEAD') return false
  if (pathname in seeded) {
    sendJson(call, 200, replaced.has(pathname) ? replaced.get(pathname) : seeded[pathname as keyof typeof seeded]())
    return true
  }
  if (!pathname.startsWith('/pages/')) return false
  const name = readable(pathname.slice('/pages/'.length))
  sendPage(call, name || 'Brimola', `<p>The page <b>${escapeMarkup(pathname)}</b> of the web site would be here.</p>`)
  return true
}

/** "password-reset" becomes "Password reset". */
function readable(path: string): string {
  const words = path.replace(/%20|[-_/]+/g, ' ').trim()
  return words.charAt(0).toUpperCase() + words.slice(1)
}

export const documentControls: Controls = {
  reset: () => replaced.clear(),
  routes: {
    'PUT /test/config': async call => void replaced.set('/config/settings.json', await call.json()),
    'PUT /test/region': async call => void replaced.set('/region/configs/region-configs.json', await call.json()),
  },
}
