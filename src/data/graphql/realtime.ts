/*
 * Runs a GraphQL subscription over its own websocket. It waits for a token, opens the socket,
 * sends `connection_init`, and starts the subscription once the server has acknowledged. Every
 * failure goes through `fail`, which closes first and reports once. `isClosed` is shared by all
 * callbacks and never goes back to false, so a new attempt needs a new call.
 */
import {GRAPHQL_ENDPOINT} from '#/core/env'
import {withTimeout} from '#/core/timeout'
import {getJwtToken} from '#/data/session/currentUser'
import type {Off} from '#/platform/contract'
import type {Document, Variables} from './document'
import {validateData} from './validateResponse'

type Message = {type: string; payload?: {connectionTimeoutMs?: number; data?: unknown; errors?: {errorType?: string; message?: string}[]}}
type Observer = {start?(): void; next(data: object): void; error(failure: object): void}

/**
 * Applies until `connection_ack` names the server's own limit, and afterwards if it names none.
 */
const KEEP_ALIVE_TIMEOUT_MS = 300_000

/** The hosted service has a separate host for subscriptions, other back ends a path below the endpoint. */
const websocketUrl = (endpoint: string) =>
  (endpoint.includes('.appsync-api.') ? endpoint.replace('.appsync-api.', '.appsync-realtime-api.') : `${endpoint}/realtime`).replace(/^http/, 'ws')

/**
 * The result travels as a websocket subprotocol name, where `/` and `=` aren't allowed. For
 * example, `Pj4+` becomes `Pj4-`, and padding is dropped.
 */
const base64url = (text: string) => btoa(text).replace(/\+/g, '-').replace(/\//g, '_').replace(/=+$/, '')

/**
 * An empty list joins to an empty string, which is why `||` and not `??` leads to the fixed text.
 */
const errorMessages = ({errors = []}: NonNullable<Message['payload']>) =>
  errors.map(({errorType, message}) => message || errorType).join('\n') || 'Live updates were refused'

/**
 * Opens a websocket for one subscription. Calls `observer.error` when it fails or the connection closes, and nothing after that. Returns a
 * function that unsubscribes.
 */
export function openSubscription({text, fields}: Document, variables: Variables, observer: Observer): Off {
  let socket: WebSocket | undefined
  let keepAliveTimer: ReturnType<typeof setTimeout>
  let isClosed = false
  // May be called repeatedly, and before there is a socket. The handlers are removed first so that
  // closing on purpose isn't reported as a lost connection.
  const close = () => {
    isClosed = true
    clearTimeout(keepAliveTimer)
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onclose = null
    socket.close()
  }
  const fail = (failure: unknown) => {
    if (isClosed) return
    close()
    observer.error(failure as object)
  }

  const open = (token: string) => {
    // The caller may have unsubscribed while the token was on its way; without this check a socket
    // would open that nobody closes.
    if (isClosed) return
    const endpoint = GRAPHQL_ENDPOINT
    // Splitting at the slashes gives the scheme, an empty part and then the host, at index 2.
    const authorization = {Authorization: token, host: endpoint.split('/')[2]}
    socket = new WebSocket(websocketUrl(endpoint), ['graphql-ws', `header-${base64url(JSON.stringify(authorization))}`])
    const send = (message: object) => socket?.send(JSON.stringify(message))

    // When the phone loses its network, the socket gets no close event. Only the server's keep-alive messages stop.
    let timeoutMs = KEEP_ALIVE_TIMEOUT_MS
    const restartKeepAliveTimer = () => {
      clearTimeout(keepAliveTimer)
      keepAliveTimer = setTimeout(() => fail(new Error('Live updates have fallen silent')), timeoutMs)
    }
    const receive: Record<string, (payload: NonNullable<Message['payload']>) => void> = {
      connection_ack(payload) {
        timeoutMs = payload.connectionTimeoutMs ?? KEEP_ALIVE_TIMEOUT_MS
        // A constant id is enough, since each socket carries a single subscription.
        send({id: '1', type: 'start', payload: {data: JSON.stringify({query: text, variables}), extensions: {authorization}}})
      },
      start_ack: () => observer.start?.(),
      data: ({data}) => observer.next(validateData(fields, data)),
      complete: () => fail(new Error('The server has ended the live updates')),
      error: payload => fail(new Error(errorMessages(payload))),
      connection_error: payload => fail(new Error(errorMessages(payload))),
    }

    socket.onopen = () => send({type: 'connection_init'})
    socket.onmessage = event => {
      try {
        const {type, payload = {}} = JSON.parse(event.data) as Message
        // Types without an entry, such as keep-alive messages, do nothing here but still restart
        // the timer below.
        receive[type]?.(payload)
      } catch (failure) {
        fail(failure)
      }
      // A handler may just have closed the subscription, and a timer started now would outlive it.
      if (!isClosed) restartKeepAliveTimer()
    }
    socket.onclose = () => fail(new Error('The connection for live updates was closed'))
    // Starts before the first message, so a connection that never opens also times out.
    restartKeepAliveTimer()
  }
  // `catch` comes last so that it also reports an exception thrown in `open`.
  withTimeout(getJwtToken()).then(open).catch(fail)
  return close
}
