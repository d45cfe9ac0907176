import {CryptoDigestAlgorithm, CryptoEncoding, digestStringAsync} from 'expo-crypto'
import {openAuthSessionAsync} from 'expo-web-browser'
import {fetchWithStallTimeout} from '../network/fetchWithStallTimeout'
import {randomId} from '../randomId'
import {withEvents} from './amazonEvents'

/** Amazon redirects to web URLs only: the page at `redirectUri` forwards its query to this URL. */
const RETURN_URL = 'brimola://login/amazon'

const toUrlSafe = (base64: string) => base64.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')

async function read(request: Promise<Response>): Promise<Record<string, string>> {
  const response = await request
  if (!response.ok) throw new Error(`Amazon answered ${response.status}`)
  return response.json()
}

/** Amazon has no SDK for React Native, so the user logs in with the system's browser (OAuth with PKCE). */
export const amazon = withEvents(async ({clientId, redirectUri}) => {
  if (!clientId || !redirectUri) throw new Error('This way to sign in is not available')
  const state = randomId()
  const verifier = randomId() + randomId()
  const challenge = await digestStringAsync(CryptoDigestAlgorithm.SHA256, verifier, {encoding: CryptoEncoding.BASE64})
  const client = {client_id: clientId, redirect_uri: redirectUri}
  const query = {scope: 'profile', response_type: 'code', state, code_challenge: toUrlSafe(challenge), code_challenge_method: 'S256'}
  const result = await openAuthSessionAsync(`https://www.amazon.com/ap/oa?${new URLSearchParams({...client, ...query})}`, RETURN_URL)
  if (result.type !== 'success') throw new Error('The log-in was cancelled')

  const redirect = new URL(result.url).searchParams
  if (redirect.get('state') !== state) throw new Error('The answer belongs to another log-in')
  const code = redirect.get('code')
  if (!code) throw new Error(redirect.get('error_description') ?? 'The log-in was refused')

  const body = new URLSearchParams({...client, grant_type: 'authorization_code', code, code_verifier: verifier}).toString()
  const headers = {'Content-Type': 'application/x-www-form-urlencoded'}
  const {access_token: token} = await read(fetchWithStallTimeout('https://api.amazon.com/auth/o2/token', {method: 'POST', headers, body}))
  if (!token) throw new Error('Amazon sent no token')
  const {name, email} = await read(fetchWithStallTimeout('https://api.amazon.com/user/profile', {headers: {Authorization: `Bearer ${token}`}}))
  return {token, name, email}
})
