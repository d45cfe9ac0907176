/*
 * Stores deep link data under short codes and leads visitors from a code into the application. A
 * POST to /links saves the data and returns the short URL. A GET of /links/<code> returns the data
 * as JSON, while /l/<code> shows a preview page or redirects at once.
 */
import {randomBytes} from 'node:crypto'
import {escapeMarkup} from './artwork/lettering.ts'
import {type Call, Refusal, type Service, sendJson} from './http.ts'
import {sendPage} from './page.ts'
import {settings} from './settings.ts'
import {store} from './store.ts'

// Short links into the application, with the deep link data that each one stores.

const MAX_BODY = 20_000
const MAX_DESCRIPTION = 300

/**
 * Six random bytes give eight base64url characters. A code passed by a caller has to stick to
 * letters, digits, "_" and "-" too, or the pattern in `links` won't find it.
 */
export function makeLink(data: object, code = randomBytes(6).toString('base64url')): string {
  store.put('link', code, data)
  return `${settings.publicUrl}/l/${code}`
}

async function create(call: Call): Promise<void> {
  const {data, feature, channel} = (await call.json<{data?: object; feature?: string; channel?: string} | null>(MAX_BODY)) ?? {}
  if (!data || typeof data !== 'object') throw new Refusal(400, {message: 'A link needs data.'})
  sendJson(call, 200, {url: makeLink({...data, '~feature': feature, '~channel': channel})})
}

const isPhone = ({headers}: Call) => /Android|iPhone|iPad|Mobile/.test(headers['user-agent'] ?? '')

/** The page for a shared show or episode, for desktop browsers and for link previews (Open Graph). */
function sendPreview(call: Call, shared: Record<string, unknown>, application: string): void {
  const textOf = (name: string) => (typeof shared[name] === 'string' ? shared[name] : '')
  const [title, description] = [textOf('$og_title'), textOf('$og_description')]
  // Anyone can create a link, so only URLs of our own servers are allowed on its page.
  const image = textOf('$og_image_url').startsWith(`${settings.publicUrl}/`) ? textOf('$og_image_url') : ''
  const website = settings.build.WEB_SITE_URL
  // The slash after the prefix matters: without it, a host whose name merely begins with ours
  // would pass. If no web site is configured, the link is omitted.
  const more = website && textOf('$desktop_url').startsWith(`${website}/`) ? textOf('$desktop_url') : ''
  const tags = Object.entries({'og:title': title, 'og:description': description, 'og:image': image})
  sendPage(call, title, {
    head: tags.map(([name, value]) => `<meta property="${name}" content="${escapeMarkup(value)}">`).join(''),
    body: `${image && `<img src="${escapeMarkup(image)}" alt="" width="240" height="240">`}
      <p>${escapeMarkup(description.length > MAX_DESCRIPTION ? `${description.slice(0, MAX_DESCRIPTION)}…` : description)}</p>
      <p><a class="button" href="${escapeMarkup(application)}">Open in Brimola</a></p>
      ${more && `<p><a href="${escapeMarkup(more)}">On the web site</a></p>`}`,
  })
}

export const links: Service = async call => {
  if (call.method === 'POST' && call.url.pathname === '/links') {
    await create(call)
    return true
  }
  // Without a match `place` is undefined, and false leaves the request to other services.
  const [, place, code = ''] = /^\/(l|links)\/([\w-]+)$/.exec(call.url.pathname) ?? []
  if (!place || call.method !== 'GET') return false
  const data = store.get<Record<string, unknown>>('link', code)
  if (!data) throw new Refusal(404, {message: 'There is no such link.'})
  // The code needs no escaping, because the pattern has limited its characters. Phones and links
  // without a title skip the preview and are redirected.
  const application = `${settings.appUrl}/?link=${code}`
  if (place === 'links') sendJson(call, 200, {data})
  else if (data.$og_title && !isPhone(call)) sendPreview(call, data, application)
  else call.response.writeHead(302, {location: application}).end()
  return true
}
