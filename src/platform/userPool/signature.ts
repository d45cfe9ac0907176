// AWS Signature Version 4, for guest requests only: a POST of JSON to a URL without a query.
import {serverDate} from '../clock/clock'
import {toHex} from '../hex'
import {sha256} from '../sha256'

type Signer = {accessKeyId: string; secretAccessKey: string; sessionToken: string; region: string; service: string}

type Bytes = Uint8Array<ArrayBuffer>

const BLOCK = 64
const utf8 = new TextEncoder()

/** Implemented here because expo-crypto only has plain hashes. */
async function hmac(key: Bytes, text: string): Promise<Bytes> {
  const block = new Uint8Array(BLOCK)
  block.set(key.length > BLOCK ? await sha256(key) : key)
  const hashAfter = (mask: number, data: Bytes) => sha256(new Uint8Array([...block.map(byte => byte ^ mask), ...data]))
  return hashAfter(0x5c, await hashAfter(0x36, utf8.encode(text)))
}

/** Returns the headers to send with the body. */
export async function signedHeaders(url: string, body: string, {accessKeyId, secretAccessKey, sessionToken, region, service}: Signer) {
  const {host, pathname} = new URL(url)
  // The service rejects dates that are more than five minutes off, which many phones' clocks are.
  const moment = serverDate().replace(/[-:]|\.\d+/g, '')
  const day = moment.slice(0, 8)
  const sent = {'content-type': 'application/json', 'x-amz-date': moment, 'x-amz-security-token': sessionToken}

  const headers = Object.entries({host, ...sent}).sort(([a], [b]) => (a < b ? -1 : 1))
  const names = headers.map(([name]) => name).join(';')
  const lines = headers.map(([name, value]) => `${name}:${value}\n`).join('')
  const request = ['POST', pathname, '', lines, names, toHex(await sha256(utf8.encode(body)))].join('\n')

  const scope = [day, region, service, 'aws4_request']
  let key: Bytes = utf8.encode(`AWS4${secretAccessKey}`)
  for (const part of scope) key = await hmac(key, part)
  const signature = await hmac(key, ['AWS4-HMAC-SHA256', moment, scope.join('/'), toHex(await sha256(utf8.encode(request)))].join('\n'))
  const authorization = `AWS4-HMAC-SHA256 Credential=${accessKeyId}/${scope.join('/')}, SignedHeaders=${names}, Signature=${toHex(signature)}`
  return {...sent, authorization}
}
