/*
 * Checks a signed request by computing its signature again with the guest's secret and comparing
 * the two. The header's form, the keys, their expiry and the date are checked first, and the body
 * is read only after that. Faults are returned as values for the caller to send, not thrown.
 */
import {createHash, createHmac} from 'node:crypto'
import {now} from './clock.ts'
import type {Call} from './http.ts'

// Verifies Signature Version 4, like the hosted services.

export type GuestKeys = {id: string; secret: string; token: string; expires: number}

const TOLERANCE_MS = 5 * 60_000
const AUTHORIZATION = /^AWS4-HMAC-SHA256 Credential=([^/]+)\/(\d{8}\/[\w-]+\/appsync\/aws4_request), ?SignedHeaders=([\w;-]+), ?Signature=([0-9a-f]{64})$/

const sha256 = (text: string) => createHash('sha256').update(text).digest('hex')
/**
 * Returns bytes rather than hex, because each result serves as the key of the next step.
 */
const hmac = (key: string | Buffer, text: string) => createHmac('sha256', key).update(text).digest()
const compact = (ms: number) => new Date(ms).toISOString().replace(/[-:]|\.\d+/g, '')
/**
 * Puts back the dashes and colons that compact removes. Text that can't be read as a date gives
 * NaN.
 */
const momentOf = (text: string) => Date.parse(text.replace(/^(\d{4})(\d\d)(\d\dT\d\d)(\d\d)(\d\dZ)$/, '$1-$2-$3:$4:$5'))

export type SignatureFault = {errorType: string; message: string}
const invalid = (message: string): SignatureFault => ({errorType: 'InvalidSignatureException', message})

/** Returns the error for an invalid signature, or undefined for a valid one. */
export async function findSignatureFault(call: Call, keysOf: (id: string) => GuestKeys | undefined): Promise<SignatureFault | undefined> {
  const {headers, url} = call
  const [, id = '', scope = '', names = '', signature] = AUTHORIZATION.exec(headers.authorization ?? '') ?? []
  const date = String(headers['x-amz-date'])
  const signed = names.split(';')
  // A missing or malformed header leaves the signature undefined and ends here too. The date has
  // to be signed, otherwise the time check below would rest on an unprotected value.
  if (!signature || !signed.includes('host') || !signed.includes('x-amz-date')) {
    return {errorType: 'IncompleteSignatureException', message: 'The authorization header or a signed header is missing a part.'}
  }
  const keys = keysOf(id)
  if (!keys || headers['x-amz-security-token'] !== keys.token) {
    return {errorType: 'UnrecognizedClientException', message: 'The security token included in the request is invalid.'}
  }
  const moment = now()
  if (keys.expires < moment) return {errorType: 'ExpiredTokenException', message: 'The security token included in the request is expired'}

  // Negated, because every comparison with NaN is false: an unreadable date is refused here.
  // Exactly five minutes is still accepted.
  if (!(momentOf(date) >= moment - TOLERANCE_MS)) {
    return invalid(`Signature expired: ${date} is now earlier than ${compact(moment - TOLERANCE_MS)} (${compact(moment)} - 5 min.)`)
  }
  if (momentOf(date) > moment + TOLERANCE_MS) {
    return invalid(`Signature not yet current: ${date} is still later than ${compact(moment + TOLERANCE_MS)} (${compact(moment)} + 5 min.)`)
  }

  const body = sha256(await call.text())
  // Encoded before sorting, so the order in the URL doesn't matter: "b=2&a=x%20y" becomes
  // "a=x%20y&b=2".
  const query = [...url.searchParams].map(pair => pair.map(encodeURIComponent).join('=')).sort()
  const signatureFor = (host = '') => {
    // Each header line ends with a line break, and the join below adds another, which gives the
    // blank line the format requires. Headers keep the order of the signed list.
    const lines = signed.map(name => `${name}:${name === 'host' ? host : String(headers[name] ?? '').trim()}\n`).join('')
    const request = [call.method, url.pathname, query.join('&'), lines, names, body].join('\n')
    // Chains the secret through the four parts of the scope: day, region, service and the closing
    // word.
    const key = scope.split('/').reduce<string | Buffer>((key, part) => hmac(key, part), `AWS4${keys.secret}`)
    return hmac(key, ['AWS4-HMAC-SHA256', date, scope, sha256(request)].join('\n')).toString('hex')
  }
  // Tests map the public URL to another port, so clients may have signed either host.
  const isRight = date.startsWith(scope.slice(0, 8)) && [headers.host, url.host].some(host => signatureFor(host) === signature)
  return isRight ? undefined : invalid('The request signature we calculated does not match the signature you provided.')
}
