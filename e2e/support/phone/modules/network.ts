import {WebSocket} from 'ws'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'

const nothing = () => undefined
const events = {addListener: nothing, removeListeners: nothing}
const offline = (phone: Phone) => (phone.os === 'ios' ? 'The Internet connection appears to be offline.' : 'Unable to resolve host')

const ANALYTICS = 'https://api2.amplitude.com/'
type Upload = {events: {event_type: string; event_properties?: object; user_id?: string; device_id: string; time: number}[]}

/** Sends the uploads of the analytics SDK to the back end's collector, which also receives the events of the browser version. */
async function collect(phone: Phone, {events}: Upload): Promise<Response> {
  const records = events.map(({event_type: name, event_properties: properties, user_id: user = null, device_id: device, time}) => {
    const kind = name === '$identify' ? 'identify' : 'event'
    return {service: 'analytics', kind, name, properties, user, device, time}
  })
  await fetch(phone.address('http://localhost:4000/collect'), {method: 'POST', body: JSON.stringify({records})})
  return Response.json({code: 200, events_ingested: events.length})
}

const anyOf = (signal: AbortSignal, other?: AbortSignal | null) => (other ? AbortSignal.any([signal, other]) : signal)

/** Sends a request over the phone's connection. Only the local back end can be reached. */
export function request(phone: Phone, url: string, init: RequestInit = {}): Promise<Response> {
  const address = phone.address(url)
  if (phone.isOnline && address.startsWith(ANALYTICS)) return collect(phone, JSON.parse(String(init.body)))
  // Tests must not depend on other servers, so these requests fail.
  if (!phone.isOnline || !address.startsWith('http://127.0.0.1')) return Promise.reject(new Error(offline(phone)))
  return fetch(address, {...init, signal: anyOf(phone.network.signal, init.signal)})
}

/** A request of the application's own process, which ends when the system suspends it. */
export const ownRequest = (phone: Phone, url: string, init: RequestInit = {}): Promise<Response> =>
  request(phone, url, {...init, signal: anyOf(phone.connections.signal, init.signal)})

const bytesOf = (data: Loose, phone: Phone): string | Buffer<ArrayBuffer> | undefined => {
  if (typeof data?.string === 'string') return data.string
  if (typeof data?.base64 === 'string') return Buffer.from(data.base64, 'base64')
  if (data?.blob) return Buffer.from(phone.blobs.get(data.blob.blobId) ?? '')
  return undefined
}

/** React Native's XMLHttpRequest. */
function networking(phone: Phone) {
  const running = new Map<number, AbortController>()
  let last = 0
  const run = async (id: number, o: {method: string; url: string; headers: Record<string, string>; data: Loose; responseType: string; timeout: number}) => {
    const abortController = new AbortController()
    running.set(id, abortController)
    const timeout = o.timeout > 0 && setTimeout(() => abortController.abort('timeout'), o.timeout)
    try {
      const response = await ownRequest(phone, o.url, {method: o.method, headers: o.headers, body: bytesOf(o.data, phone), signal: abortController.signal})
      phone.emit('didReceiveNetworkResponse', [id, response.status, Object.fromEntries(response.headers), response.url])
      const bytes = Buffer.from(await response.arrayBuffer())
      const isText = o.responseType === 'text' || o.responseType === ''
      phone.emit('didReceiveNetworkData', [id, o.responseType === 'blob' ? phone.keepBlob(bytes) : isText ? bytes.toString() : bytes.toString('base64')])
      phone.emit('didCompleteNetworkResponse', [id, null, false])
    } catch (failure) {
      if (running.has(id)) phone.emit('didCompleteNetworkResponse', [id, String((failure as Error)?.message ?? failure), failure === 'timeout'])
    } finally {
      if (timeout) clearTimeout(timeout)
      running.delete(id)
    }
  }
  return {
    ...events,
    sendRequest(...args: Loose[]) {
      if (phone.os === 'ios') {
        const [o, callback] = args
        const id = ++last
        callback(id)
        void run(id, o)
      } else {
        const [method, url, id, headers, data, responseType, , timeout] = args
        void run(id, {method, url, headers: Object.fromEntries(headers), data, responseType, timeout})
      }
    },
    abortRequest(id: number) {
      const abortController = running.get(id)
      running.delete(id)
      abortController?.abort()
    },
    clearCookies: (callback: (done: boolean) => void) => callback(true),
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

/** Expo's `fetch`. Both systems cache responses that allow it, and only a header of the request prevents that. */
function fetching(phone: Phone) {
  const {engine} = phone
  const cache = new Map<string, {response: Response; until: number}>()
  const send = async (url: string, headers: string[][], init: RequestInit): Promise<Response> => {
    const isCacheable = init.method === 'GET' && !headers.some(([name, value]) => name?.toLowerCase() === 'cache-control' && value === 'no-cache')
    const cached = isCacheable && cache.get(url)
    if (cached && cached.until > Date.now()) return cached.response.clone()
    const response = await ownRequest(phone, url, {...init, headers: headers as [string, string][]})
    const seconds = Number(/max-age=(\d+)/.exec(response.headers.get('cache-control') ?? '')?.[1] ?? 0)
    if (isCacheable && response.ok && seconds > 0) cache.set(url, {response: response.clone(), until: Date.now() + seconds * 1000})
    return response
  }
  const {SharedObject, NativeModule} = engine.classes
  class NativeResponse extends SharedObject {
    response: Response | null = null
    bodyUsed = false
    _rawHeaders: Loose = []
    status = -1
    statusText = ''
    url = ''
    redirected = false
    take(response: Response) {
      this.response = response
      this._rawHeaders = engine.own([...response.headers])
      this.status = response.status
      this.statusText = response.statusText
      this.url = response.url
      this.redirected = response.redirected
    }
    private read = (): Promise<Buffer> => {
      this.bodyUsed = true
      return (this.response?.arrayBuffer() ?? Promise.reject(new Error('There is no response'))).then(data => Buffer.from(data))
    }
    /** The body arrives by events, in pieces. */
    startStreaming = () => {
      this.bodyUsed = true
      void this.stream()
      return engine.promise(Promise.resolve(null))
    }
    private async stream() {
      const emit = (name: string, content?: Loose) => engine.enter(() => this.emit(name, content))
      try {
        for await (const piece of this.response?.body ?? []) emit('didReceiveResponseData', engine.bytes(piece))
        emit('didComplete')
      } catch (failure) {
        emit('didFailWithError', (failure as Error).message)
      }
    }
    cancelStreaming = nothing
    arrayBuffer = () => engine.promise(this.read().then(data => engine.bytes(data).buffer))
    text = () => engine.promise(this.read().then(String))
  }
  class NativeRequest extends SharedObject {
    private readonly abortController = new AbortController()
    constructor(private readonly response: Loose) {
      super()
    }
    start = (url: string, {headers, method, redirect}: Loose, body: Uint8Array | null) =>
      engine.promise(
        send(url, headers, {method, redirect, body: body ? Buffer.from(body) : undefined, signal: this.abortController.signal}).then(response => {
          this.response.take(response)
          return null
        }),
      )
    cancel = () => this.abortController.abort()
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
  RNCNetInfo: phone => {
    // Android looks at the network only after the module has been created. Until then it reports an unknown one, which is not connected.
    let isKnown = phone.os === 'ios'
    const find = () => {
      isKnown = true
      phone.emit('netInfo.networkStatusDidChange', networkState(phone))
    }
    if (!isKnown) phone.engine.later(find, 300)
    const unknown = {type: 'unknown', isConnected: false, isInternetReachable: false, details: {}}
    return {...events, configure: nothing, getCurrentState: () => phone.engine.promise(Promise.resolve(isKnown ? networkState(phone) : unknown))}
  },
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
