import {WebSocket} from 'ws'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'

const nothing = () => undefined
const events = {addListener: nothing, removeListeners: nothing}
const offline = (phone: Phone) => (phone.os === 'ios' ? 'The Internet connection appears to be offline.' : 'Unable to resolve host')

const ANALYTICS = 'https://api2.amplitude.com/'
type Upload = {events: {event_type: string; event_properties?: object; user_id?: string; device_id: string; time: number}[]}

/** What the analytics kit uploads arrives at the back end's collector, where a browser's events are too. */
async function collect(phone: Phone, {events}: Upload): Promise<Response> {
  const records = events.map(({event_type: name, event_properties: properties, user_id: user = null, device_id: device, time}) => {
    const kind = name === '$identify' ? 'identify' : 'event'
    return {service: 'analytics', kind, name, properties, user, device, time}
  })
  await fetch(phone.address('http://localhost:4000/collect'), {method: 'POST', body: JSON.stringify({records})})
  return Response.json({code: 200, events_ingested: events.length})
}

/** A request over the phone's own connection, to the back end behind the built-in addresses. */
export function request(phone: Phone, url: string, init: RequestInit = {}): Promise<Response> {
  const address = phone.address(url)
  if (phone.isOnline && address.startsWith(ANALYTICS)) return collect(phone, JSON.parse(String(init.body)))
  // The outside world is not part of a journey: it is as if it did not answer.
  if (!phone.isOnline || !address.startsWith('http://127.0.0.1')) return Promise.reject(new Error(offline(phone)))
  return fetch(address, init)
}

const bytesOf = (data: Loose, phone: Phone): string | Buffer<ArrayBuffer> | undefined => {
  if (typeof data?.string === 'string') return data.string
  if (typeof data?.base64 === 'string') return Buffer.from(data.base64, 'base64')
  if (data?.blob) return Buffer.from(phone.blobs.get(data.blob.blobId) ?? '')
  return undefined
}

/** The older way to ask: the toolkit's XMLHttpRequest. */
function networking(phone: Phone) {
  const running = new Map<number, AbortController>()
  let last = 0
  const run = async (id: number, o: {method: string; url: string; headers: Record<string, string>; data: Loose; responseType: string; timeout: number}) => {
    const stop = new AbortController()
    running.set(id, stop)
    const late = o.timeout > 0 && setTimeout(() => stop.abort('late'), o.timeout)
    try {
      const answer = await request(phone, o.url, {method: o.method, headers: o.headers, body: bytesOf(o.data, phone), signal: stop.signal})
      phone.emit('didReceiveNetworkResponse', [id, answer.status, Object.fromEntries(answer.headers), answer.url])
      const bytes = Buffer.from(await answer.arrayBuffer())
      const isText = o.responseType === 'text' || o.responseType === ''
      phone.emit('didReceiveNetworkData', [id, o.responseType === 'blob' ? phone.keepBlob(bytes) : isText ? bytes.toString() : bytes.toString('base64')])
      phone.emit('didCompleteNetworkResponse', [id, null, false])
    } catch (failure) {
      if (running.has(id)) phone.emit('didCompleteNetworkResponse', [id, String((failure as Error)?.message ?? failure), failure === 'late'])
    } finally {
      if (late) clearTimeout(late)
      running.delete(id)
    }
  }
  return {
    ...events,
    sendRequest(...args: Loose[]) {
      if (phone.os === 'ios') {
        const [o, tell] = args
        const id = ++last
        tell(id)
        void run(id, o)
      } else {
        const [method, url, id, headers, data, responseType, , timeout] = args
        void run(id, {method, url, headers: Object.fromEntries(headers), data, responseType, timeout})
      }
    },
    abortRequest(id: number) {
      const stop = running.get(id)
      running.delete(id)
      stop?.abort()
    },
    clearCookies: (tell: (done: boolean) => void) => tell(true),
  }
}

function webSockets(phone: Phone) {
  const open = new Map<number, WebSocket>()
  return {
    ...events,
    connect(url: string, protocols: string[] | null, {headers}: Loose, id: number) {
      if (!phone.isOnline) return void phone.engine.later(() => phone.emit('websocketFailed', {id, message: offline(phone)}))
      const socket = new WebSocket(phone.address(url), protocols ?? [], {headers: headers ?? {}})
      open.set(id, socket)
      phone.sockets.add(socket)
      socket.on('open', () => phone.emit('websocketOpen', {id, protocol: socket.protocol}))
      socket.on('message', (data, isBinary) =>
        phone.emit('websocketMessage', {id, type: isBinary ? 'binary' : 'text', data: isBinary ? (data as Buffer).toString('base64') : String(data)}),
      )
      socket.on('close', (code, reason) => {
        phone.sockets.delete(socket)
        phone.emit('websocketClosed', {id, code, reason: String(reason)})
      })
      socket.on('error', failure => phone.emit('websocketFailed', {id, message: failure.message}))
    },
    send: (text: string, id: number) => open.get(id)?.send(text),
    sendBinary: (text: string, id: number) => open.get(id)?.send(Buffer.from(text, 'base64')),
    ping: (id: number) => open.get(id)?.ping(),
    close: (code: number, reason: string, id: number) => open.get(id)?.close(code, reason),
  }
}

/** The newer way to ask: the kit's fetch. */
function fetching(phone: Phone) {
  const {engine} = phone
  const {SharedObject, NativeModule} = engine.classes
  class NativeResponse extends SharedObject {
    answer: Response | null = null
    bodyUsed = false
    _rawHeaders: Loose = []
    status = -1
    statusText = ''
    url = ''
    redirected = false
    take(answer: Response) {
      this.answer = answer
      this._rawHeaders = engine.own([...answer.headers])
      this.status = answer.status
      this.statusText = answer.statusText
      this.url = answer.url
      this.redirected = answer.redirected
    }
    private read = (): Promise<Buffer> => {
      this.bodyUsed = true
      return (this.answer?.arrayBuffer() ?? Promise.reject(new Error('There is no response'))).then(data => Buffer.from(data))
    }
    startStreaming = () => engine.promise(this.read().then(data => engine.bytes(data)))
    cancelStreaming = nothing
    arrayBuffer = () => engine.promise(this.read().then(data => engine.bytes(data).buffer))
    text = () => engine.promise(this.read().then(String))
  }
  class NativeRequest extends SharedObject {
    private readonly stop = new AbortController()
    constructor(private readonly response: Loose) {
      super()
    }
    start = (url: string, {headers, method, redirect}: Loose, body: Uint8Array | null) =>
      engine.promise(
        request(phone, url, {headers, method, redirect, body: body ? Buffer.from(body) : undefined, signal: this.stop.signal}).then(answer => {
          this.response.take(answer)
          return null
        }),
      )
    cancel = () => this.stop.abort()
  }
  return Object.assign(new NativeModule(), {NativeResponse, NativeRequest})
}

export const networkState = (phone: Phone) =>
  phone.isOnline
    ? {
        type: 'wifi',
        isConnected: true,
        isInternetReachable: null,
        isWifiEnabled: true,
        details: {isConnectionExpensive: false, ssid: null, bssid: null, strength: null, ipAddress: null, subnet: null, frequency: null},
      }
    : {type: 'none', isConnected: false, isInternetReachable: false, isWifiEnabled: true, details: null}

export const network: StandIns = {
  Networking: networking,
  WebSocketModule: webSockets,
  ExpoFetchModule: fetching,
  RNCNetInfo: phone => ({
    configure: nothing,
    removeListeners: nothing,
    // The first listener is told at once, as on both systems.
    addListener: () => void phone.engine.later(() => phone.emit('netInfo.networkStatusDidChange', networkState(phone))),
    getCurrentState: () => phone.engine.promise(Promise.resolve(networkState(phone))),
  }),
  BlobModule: phone => ({
    getConstants: () => ({BLOB_URI_SCHEME: 'blob', BLOB_URI_HOST: null}),
    addNetworkingHandler: nothing,
    addWebSocketHandler: nothing,
    removeWebSocketHandler: nothing,
    sendOverSocket: nothing,
    createFromParts: (parts: Loose[], id: string) =>
      phone.blobs.set(
        id,
        Buffer.concat(parts.map(({type, data}) => (type === 'string' ? Buffer.from(data) : (phone.blobs.get(data.blobId) ?? Buffer.alloc(0))))),
      ),
    release: (id: string) => phone.blobs.delete(id),
  }),
  FileReaderModule: phone => ({
    readAsText: ({blobId}: Loose) => phone.engine.promise(Promise.resolve(String(phone.blobs.get(blobId) ?? ''))),
    readAsDataURL: ({blobId, type}: Loose) =>
      phone.engine.promise(Promise.resolve(`data:${type || 'application/octet-stream'};base64,${phone.blobs.get(blobId)?.toString('base64') ?? ''}`)),
  }),
}
