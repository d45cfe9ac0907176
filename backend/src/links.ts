import {randomBytes} from 'node:crypto'
import {type Call, Refusal, type Service, sendJson} from './http.ts'
import {settings} from './settings.ts'
import {store} from './store.ts'

// Short links: an address that leads into the application, and what it should open there.

const LONGEST = 20_000

export function makeLink(data: object, code = randomBytes(6).toString('base64url')): string {
  store.put('link', code, data)
  return `${settings.publicUrl}/l/${code}`
}

async function create(call: Call): Promise<void> {
  const {data, feature, channel} = (await call.json<{data?: object; feature?: string; channel?: string} | null>(LONGEST)) ?? {}
  if (!data || typeof data !== 'object') throw new Refusal(400, {message: 'A link needs data.'})
  sendJson(call, 200, {url: makeLink({...data, '~feature': feature, '~channel': channel})})
}

export const links: Service = async call => {
  if (call.method === 'POST' && call.url.pathname === '/links') {
    await create(call)
    return true
  }
  const [, place, code = ''] = /^\/(l|links)\/([\w-]+)$/.exec(call.url.pathname) ?? []
  if (!place || call.method !== 'GET') return false
  const data = store.get<object>('link', code)
  if (!data) throw new Refusal(404, {message: 'There is no such link.'})
  if (place === 'links') sendJson(call, 200, {data})
  else call.response.writeHead(302, {location: `${settings.appUrl}/?link=${code}`}).end()
  return true
}
