import {ApolloLink} from '@apollo/client/link'
import {print} from 'graphql'
import {Observable} from 'rxjs'

type Message = {type: string; payload?: {connectionTimeoutMs?: number; data?: Record<string, unknown>; errors?: {errorType?: string; message?: string}[]}}

const SILENCE_MS = 300_000

/** The hosted service answers live updates on a host of its own, any other one beside its endpoint. */
const realtimeAddress = (endpoint: string) =>
  (endpoint.includes('.appsync-api.') ? endpoint.replace('.appsync-api.', '.appsync-realtime-api.') : `${endpoint}/realtime`).replace(/^http/, 'ws')

const base64url = (text: string) => btoa(text).replace(/\+/g, '-').replace(/\//g, '_').replace(/=+$/, '')

/** Carries subscriptions, each over a websocket of its own. The link before it has put the listener's token into the headers. */
export const realtimeLink = (endpoint: string) =>
  new ApolloLink(
    operation =>
      new Observable(observer => {
        const authorization = {Authorization: operation.getContext().headers?.authorization, host: endpoint.split('/')[2]}
        const socket = new WebSocket(realtimeAddress(endpoint), ['graphql-ws', `header-${base64url(JSON.stringify(authorization))}`])
        const send = (message: object) => socket.send(JSON.stringify(message))
        const fail = (text: string) => observer.error(new Error(text))

        // A phone that lost its network hears of no closed socket: the service's regular signs of life stop.
        let silenceMs = SILENCE_MS
        let silence: ReturnType<typeof setTimeout>
        const heard = () => {
          clearTimeout(silence)
          silence = setTimeout(() => fail('Live updates have fallen silent'), silenceMs)
        }

        const receive: Record<string, (payload: NonNullable<Message['payload']>) => void> = {
          connection_ack(payload) {
            silenceMs = payload.connectionTimeoutMs ?? SILENCE_MS
            const data = JSON.stringify({query: print(operation.query), variables: operation.variables})
            send({id: '1', type: 'start', payload: {data, extensions: {authorization}}})
          },
          data: ({data}) => observer.next({data}),
          complete: () => observer.complete(),
          error: payload => fail(refusalText(payload)),
          connection_error: payload => fail(refusalText(payload)),
        }

        socket.onopen = () => send({type: 'connection_init'})
        socket.onmessage = event => {
          const {type, payload = {}} = JSON.parse(event.data) as Message
          receive[type]?.(payload)
          if (!observer.closed) heard()
        }
        socket.onclose = () => fail('The connection for live updates was closed')
        heard()

        return () => {
          clearTimeout(silence)
          socket.onopen = socket.onmessage = socket.onclose = null
          socket.close()
        }
      }),
  )

const refusalText = ({errors = []}: NonNullable<Message['payload']>) =>
  errors.map(({errorType, message}) => message || errorType).join('\n') || 'Live updates were refused'
