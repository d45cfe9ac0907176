/*
 * Serves two JSON documents that tests can replace or patch, and placeholder web pages for the
 * links that lead here. A replacement in `replaced` hides the seeded document until the reset;
 * `current` picks between them on each request. The service returns false for what it does not
 * answer.
 */
import {configuration, region} from '../seed/documents.ts'
import {escapeMarkup} from './artwork/lettering.ts'
import {type Call, type Controls, type Service, sendJson} from './http.ts'
import {sendPage} from './page.ts'
import {settings} from './settings.ts'

// The remote configuration, the region configuration, and the web pages that they and the application link to.

const seeded = {'/config/settings.json': configuration, '/region/configs/region-configs.json': region}
/**
 * Keyed by path. `current` asks `has`, so a document replaced by null is served as null, not as
 * the seeded one.
 */
const replaced = new Map<string, unknown>()
const CONFIGURATION = '/config/settings.json'

/** The document to serve: a test's replacement or the seeded one. */
const current = (pathname: keyof typeof seeded): unknown => (replaced.has(pathname) ? replaced.get(pathname) : seeded[pathname]())

/** Merges settings into the configuration. Null removes one, so that the application's default applies. */
async function changeConfiguration(call: Call): Promise<void> {
  const changes = await call.json<Record<string, unknown>>()
  // Starts from what is served now, so that successive patches add up. This `settings` hides the
  // imported one within the function.
  const {settings} = (current(CONFIGURATION) ?? {}) as {settings?: object}
  // {a: 1, b: 2} patched with {b: null, c: 3} leaves {a: 1, c: 3}.
  const kept = Object.entries({...settings, ...changes}).filter(([, value]) => value !== null)
  replaced.set(CONFIGURATION, {settings: Object.fromEntries(kept)})
}

export const documents: Service = call => {
  const {pathname} = call.url
  if (call.method !== 'GET' && call.method !== 'HEAD') return false
  if (pathname in seeded) {
    sendJson(call, 200, current(pathname as keyof typeof seeded))
    return true
  }
  if (pathname === '/') {
    const application = `<a href="${settings.appUrl}">the application</a>`
    sendPage(call, 'Brimola’s local back end', {
      body: `<p>It answers ${application}, and plays <a href="/assistant">a voice assistant</a> that wants to be linked.</p>`,
    })
    return true
  }
  if (!pathname.startsWith('/pages/')) return false
  // The bare `/pages/` gives an empty name, for which the title falls back.
  const name = readable(pathname.slice('/pages/'.length))
  sendPage(call, name || 'Brimola', {body: `<p>The page <b>${escapeMarkup(pathname)}</b> of the web site would be here.</p>`})
  return true
}

/** "password-reset" becomes "Password reset". */
function readable(path: string): string {
  // Runs of separators become one space: "help/contact-us" gives "help contact us".
  const words = path.replace(/%20|[-_/]+/g, ' ').trim()
  return words.charAt(0).toUpperCase() + words.slice(1)
}

export const documentControls: Controls = {
  reset: () => replaced.clear(),
  routes: {
    'PUT /test/config': async call => void replaced.set(CONFIGURATION, await call.json()),
    'PATCH /test/config': changeConfiguration,
    'PUT /test/region': async call => void replaced.set('/region/configs/region-configs.json', await call.json()),
  },
}
