import {GRAPHQL_ENDPOINT} from '#/core/env'
import {withTimeout} from '#/core/timeout'
import {getJwtToken} from '#/data/session/currentUser'
import type {Off} from '#/platform/contract'
import type {Document, Variables} from './document'
import {validateData} from './validateResponse'

type Message = {type: string; payload?: {connectionTimeoutMs?: number; data?: unknown; errors?: {errorType?: string; message?: string}[]}}
type Observer = {next(data: object): void; error(failure: object): void}

const SILENCE_MS = 300_000

/** The hosted service answers live updates on a host of its own, any other one beside its endpoint. */
const realtimeAddress = (endpoint: string) =>
  (endpoint.includes('.appsync-api.') ? endpoint.replace('.appsync-api.', '.appsync-realtime-api.') : `${endpoint}/realtime`).replace(/^http/, 'ws')

const base64url = (text: string) => btoa(text).replace(/\+/g, '-').replace(/\//g, '_').replace(/=+$/, '')

const refusalText = ({errors = []}: NonNullable<Message['payload']>) =>
  errors.map(({errorType, message}) => message || errorType).join('\n') || 'Live updates were refused'

/** Each subscription has a websocket of its own. After a failure, also the end of the connection, nothing more is told. */
export function listen({text, fields}: Document, variables: Variables, observer: Observer): Off {
  let socket: WebSocket | undefined
  let silence: ReturnType<typeof setTimeout>
  let isOver = false
  const end = () => {
    isOver = true
    clearTimeout(silence)
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onclose = null
    socket.close()
  }
  const fail = (failure: unknown) => {
    if (isOver) return
    end()
    observer.error(failure as object)
  }

  const open = (token: string) => {
    if (isOver) return
    const endpoint = GRAPHQL_ENDPOINT
    const authorization = {Authorization: token, host: endpoint.split('/')[2]}
    socket = new WebSocket(realtimeAddress(endpoint), ['graphql-ws', `header-${base64url(JSON.stringify(authorization))}`])
    const say = (message: object) => socket?.send(JSON.stringify(message))

    // A phone that lost its network hears of no closed socket: the service's regular signs of life stop.
    let silenceMs = SILENCE_MS
    const heard = () => {
      clearTimeout(silence)
      silence = setTimeout(() => fail(new Error('Live updates have fallen silent')), silenceMs)
    }
    const receive: Record<string, (payload: NonNullable<Message['payload']>) => void> = {
      connection_ack(payload) {
        silenceMs = payload.connectionTimeoutMs ?? SILENCE_MS
        say({id: '1', type: 'start', payload: {data: JSON.stringify({query: text, variables}), extensions: {authorization}}})
      },
      data: ({data}) => observer.next(validateData(fields, data)),
      complete: () => fail(new Error('The server has ended the live updates')),
      error: payload => fail(new Error(refusalText(payload))),
      connection_error: payload => fail(new Error(refusalText(payload))),
    }

    socket.onopen = () => say({type: 'connection_init'})
    socket.onmessage = event => {
      try {
        const {type, payload = {}} = JSON.parse(event.data) as Message
        receive[type]?.(payload)
      } catch (failure) {
        fail(failure)
      }
      if (!isOver) heard()
    }
    socket.onclose = () => fail(new Error('The connection for live updates was closed'))
    heard()
  }
  withTimeout(getJwtToken()).then(open).catch(fail)
  return end
}
