import type {IncomingMessage, Server} from 'node:http'
import {type WebSocket, WebSocketServer} from 'ws'
import {readPoolToken} from '../access.ts'
import {takeFault} from '../faults.ts'
import {logRequest, operationName} from '../requestLog.ts'
import {onCustomerChange} from '../users.ts'
import {type Request, run} from './engine.ts'

// GraphQL subscriptions over WebSocket. They send the whole customer record after each change.

type Message = {id?: string; type?: string; payload?: {data?: string; extensions?: {authorization?: {Authorization?: unknown}}}}
type Subscription = {user: string; stop: () => void}

const KEEP_ALIVE = 60_000
const CONNECTION_TIMEOUT = 300_000
const UNAUTHORIZED = {errors: [{errorType: 'UnauthorizedException', message: 'You are not authorized to make this call.'}]}

const subscriptions = new Set<Subscription>()
export const countSubscriptions = (user: string) => [...subscriptions].filter(subscription => subscription.user === user).length

/** The user id of a token from an untrusted message. */
const userOfToken = (token: unknown) => (typeof token === 'string' ? readPoolToken(token, 'id')?.sub : undefined)

/** The token of the handshake. Browsers can't set headers on a WebSocket, so it comes as a subprotocol: "header-" and base64url-encoded JSON. */
function handshakeToken({headers}: IncomingMessage): unknown {
  const protocol = headers['sec-websocket-protocol']?.split(/, */).find(name => name.startsWith('header-'))
  try {
    return JSON.parse(Buffer.from(protocol?.slice('header-'.length) ?? '', 'base64url').toString()).Authorization
  } catch {
    return undefined // treated like an invalid token
  }
}

export function serveRealtime(server: Server): void {
  const sockets = new WebSocketServer({noServer: true, maxPayload: 1_000_000, handleProtocols: offered => offered.has('graphql-ws') && 'graphql-ws'})
  server.on('upgrade', (request, socket, head) => {
    const path = request.url?.split('?')[0] ?? ''
    socket.on('error', () => socket.destroy()) // Node removes its own error handler on an upgrade
    const fault = takeFault({path})
    logRequest({method: 'GET', path, headers: request.headers})
    if (path !== '/graphql/realtime') socket.end('HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n')
    else if (fault) socket.destroy()
    else sockets.handleUpgrade(request, socket, head, client => handleConnection(client, handshakeToken(request)))
  })
}

function handleConnection(client: WebSocket, token: unknown): void {
  const own = new Map<string, Subscription>()
  const send = (message: object) => client.send(JSON.stringify(message))
  const keepAlive = setInterval(() => send({type: 'ka'}), KEEP_ALIVE)
  const stop = (id: string) => {
    own.get(id)?.stop()
    own.delete(id)
  }
  client.on('close', () => {
    clearInterval(keepAlive)
    for (const id of own.keys()) stop(id)
  })
  client.on('error', () => client.terminate())
  const handleMessage = async (text: string) => {
    const {id = '', type, payload} = readMessage(text)
    if (type === 'connection_init') {
      if (userOfToken(token)) return send({type: 'connection_ack', payload: {connectionTimeoutMs: CONNECTION_TIMEOUT}})
      send({type: 'connection_error', payload: UNAUTHORIZED})
      return client.close()
    }
    if (type === 'stop') {
      stop(id)
      return send({id, type: 'complete'})
    }
    if (type !== 'start') return send({id, type: 'error', payload: {errors: [{errorType: 'UnsupportedOperation', message: 'Unknown message.'}]}})
    const user = userOfToken(token) && userOfToken(payload?.extensions?.authorization?.Authorization)
    if (!user) return send({id, type: 'error', payload: UNAUTHORIZED})
    const refusal = await subscribe(user, payload?.data ?? '', {
      started(subscription) {
        stop(id)
        if (client.readyState !== client.OPEN) return subscription.stop() // disconnected in the meantime
        own.set(id, subscription)
        send({id, type: 'start_ack'})
      },
      next: payload => send({id, type: 'data', payload}),
    })
    if (refusal) send({id, type: 'error', payload: refusal})
  }
  // An unhandled rejection would end the process, so a failure closes only this connection.
  client.on('message', data => {
    handleMessage(String(data)).catch(failure => {
      console.error(failure)
      client.terminate()
    })
  })
}

type Subscriber = {started(subscription: Subscription): void; next(payload: object): void}

/** Runs the operation once without a record to validate and authorize it, then after each change. Returns the error if it is refused. */
async function subscribe(user: string, data: string, {started, next}: Subscriber): Promise<object | undefined> {
  const request = readMessage(data) as Partial<Request>
  const operation = {query: String(request.query), variables: request.variables}
  const caller = {kind: 'user', user} as const
  const fault = takeFault({path: '', operation: operationName(operation), variables: request.variables})
  const first = await run(operation, caller, {onUpdateCustomer: null})
  if (fault) return {errors: [{errorType: 'InternalFailure', message: fault.message}]}
  if ('errors' in first) return {errors: first.errors}
  const unsubscribe = onCustomerChange(async customer => {
    if (customer.user === user) next(await run(operation, caller, {onUpdateCustomer: customer}))
  })
  const subscription: Subscription = {
    user,
    stop() {
      unsubscribe()
      subscriptions.delete(subscription)
    },
  }
  subscriptions.add(subscription)
  started(subscription)
  return undefined
}

function readMessage(text: string): Message {
  try {
    return JSON.parse(text) ?? {}
  } catch {
    return {} // handled like an unknown message type
  }
}
