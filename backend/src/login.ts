/*
 * Shows a list of fixed accounts for an identity provider and issues a signed token for the chosen
 * one. A GET sends the page, whose script posts the chosen email back to the same URL. The client
 * ID and nonce in the query therefore arrive again with the POST, and the script passes the answer
 * to the window that opened the popup.
 */
import {type Provider, providers, signProviderToken, subjectOf} from './access.ts'
import {type Call, Refusal, type Service, sendJson} from './http.ts'
import {sendPage} from './page.ts'
import {settings} from './settings.ts'

// Simulated log-in pages of the identity providers. The application opens one as a popup and gets a token by `postMessage`.

const accounts = [
  {name: 'Nora Newcomer', email: 'nora@example.com'},
  {name: 'Frida Free', email: 'free@example.com'},
  {name: 'Gail Google', email: 'google@example.com'},
  {name: 'Lina Linked', email: 'linked@example.com'},
]
const titles: Record<Provider, string> = {Google: 'Google', SignInWithApple: 'Apple', LoginWithAmazon: 'Amazon'}

// The token is requested only when the user chooses an account, and is posted only to the application's origin.
const script = `
const answer = message => {
  if (!window.opener) return document.querySelector('p').textContent = 'This page has to be opened by the application.'
  window.opener.postMessage(message, ${JSON.stringify(new URL(settings.appUrl).origin)})
  window.close()
}
for (const button of document.querySelectorAll('button')) button.onclick = async () => {
  if (!button.value) return answer({error: 'cancelled'})
  const response = await fetch(location.href, {method: 'POST', body: JSON.stringify({email: button.value})})
  answer(response.ok ? await response.json() : {error: 'failed'})
}`

/** CSRF protection: other pages can send this request too, but can't forge the `Origin` header. */
function comesFromOwnPage({headers}: Call): boolean {
  // A missing or "null" origin can't be parsed and would make `new URL` throw, so it is tested
  // first. The comparison includes the port but not the scheme.
  return URL.canParse(headers.origin ?? '') && new URL(headers.origin ?? '').host === headers.host
}

async function issueToken(call: Call, provider: Provider, client: string): Promise<void> {
  if (!comesFromOwnPage(call)) throw new Refusal(403, {message: 'Tokens are issued to the log-in page only.'})
  // A body of `null` is valid JSON. The fallback turns it into a 400 below instead of a TypeError.
  const {email} = (await call.json<{email?: string} | null>()) ?? {}
  const account = accounts.find(one => one.email === email)
  if (!account) throw new Refusal(400, {message: 'There is no such account.'})
  const nonce = call.url.searchParams.get('nonce')
  // The nonce is copied into the token only if the query has one.
  const token = signProviderToken(provider, {...account, sub: subjectOf(provider, account.email)}, {aud: client, ...(nonce && {nonce})})
  sendJson(call, 200, {token, ...account})
}

export const login: Service = async call => {
  const page = /^\/login\/(\w+)$/.exec(call.url.pathname)?.[1]
  const provider = (Object.keys(providers) as Provider[]).find(name => providers[name].page === page)
  if (!provider) return false
  const client = call.url.searchParams.get('client_id')
  // Runs before the method is looked at, so the page and the token request are held to the same
  // list of clients.
  if (!client || !providers[provider].clients.includes(client)) throw new Refusal(400, {message: 'Unknown client.'})
  if (call.method === 'POST') await issueToken(call, provider, client)
  else {
    // Names and emails go into the HTML unescaped, which works because they are constants from
    // above. The Cancel button has no value, and the script takes that as a cancellation.
    const buttons = accounts.map(({name, email}) => `<button value="${email}">${name}<small>${email}</small></button>`)
    sendPage(call, `Sign in with ${titles[provider]}`, {
      body: `<p>Choose an account to continue to Brimola.</p>${buttons.join('')}<button>Cancel</button>`,
      script,
    })
  }
  return true
}
