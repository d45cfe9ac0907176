import {AUTOMATION_HEADER, GRAPHQL_ENDPOINT} from '#/core/env'
import {stringifyGraphQLRequestForEmbrace} from '#/core/logger/requestText'
import {getJwtToken, getUserIdSilently, watchSignOut} from '#/data/session/currentUser'
import {sendWithToken} from '#/data/session/sendWithToken'
import {hasPassed} from '#/platform/clock/clock'
import {fetchWithStallTimeout} from '#/platform/network/fetchWithStallTimeout'
import type {Document, Variables} from './document'
import {validateData} from './validateResponse'

type SendOptions = {signal?: AbortSignal; onArrival?(): void}

type GraphQLBody = {data?: unknown; errors?: {message?: string}[]}

/** Returns the data of a GraphQL response, or throws the server's error messages. */
export async function readData(response: Response): Promise<unknown> {
  const {data, errors} = (await response.json().catch((failure: unknown) => {
    if (response.ok) throw failure
    return {}
  })) as GraphQLBody
  if (errors?.length) throw Object.assign(new Error(errors.map(({message}) => message).join('\n')), {errors})
  if (!response.ok) throw new Error(`The server answered with status ${response.status}`)
  return data
}

async function send({name, text, fields}: Document, variables: Variables, {signal, onArrival}: SendOptions = {}): Promise<object> {
  const request = {
    method: 'POST',
    headers: {
      'content-type': 'application/json',
      // The monitoring service logs the request under this name.
      'x-emb-path': stringifyGraphQLRequestForEmbrace(name, variables),
      ...(AUTOMATION_HEADER !== 'none' && {'brimola-user-agent': AUTOMATION_HEADER}),
    },
    body: JSON.stringify({operationName: name, variables, query: text}),
    signal,
    onArrival,
  }
  const response = await sendWithToken(getJwtToken, authorization =>
    fetchWithStallTimeout(GRAPHQL_ENDPOINT, {...request, headers: {...request.headers, authorization}}),
  )
  return validateData(fields, await readData(response))
}

let mutationCount = 0

export const sendMutation = (document: Document, variables: Variables, signal?: AbortSignal) =>
  send(document, variables, {signal}).finally(() => {
    mutationCount++
  })

const RESEND_AFTER_MS = 3000

type PendingRequest = {data: Promise<object>; callers: number; sendAgain(): void; cancel(failure?: unknown): void}
const pendingRequests = new Map<string, PendingRequest>()

function createRequest(key: string, document: Document, variables: Variables): PendingRequest {
  const abortController = new AbortController()
  let inFlight = 0
  let sentAt = 0
  let isArriving = false
  let resolve: (data: object) => void = () => undefined
  let reject: (failure: unknown) => void = () => undefined
  const data = new Promise<object>((...settle) => {
    ;[resolve, reject] = settle
  })
  const onArrival = () => {
    isArriving = true
  }
  const cancel = (failure: unknown = new Error('The request was given up')) => {
    if (pendingRequests.get(key) === request) pendingRequests.delete(key)
    reject(failure)
    abortController.abort()
  }
  const onData = (received: object) => {
    resolve(received)
    cancel() // aborts the duplicates
  }
  const onFailure = (failure: unknown) => {
    isArriving = false
    // A duplicate may still succeed.
    if (--inFlight === 0) cancel(failure)
  }
  const request: PendingRequest = {
    data,
    callers: 0,
    sendAgain() {
      if (isArriving || !hasPassed(RESEND_AFTER_MS, sentAt)) return
      sentAt = Date.now()
      inFlight++
      send(document, variables, {onArrival, signal: abortController.signal}).then(onData, onFailure)
    },
    cancel,
  }
  pendingRequests.set(key, request)
  return request
}

/**
 * Sends a query. Callers of the same pending query share one request. On mobile networks responses get lost, so a call some seconds later
 * sends the request again, unless the response is already arriving. The first response resolves all callers. The request is cancelled once
 * the signals of all callers are aborted.
 */
export async function sendQuery(document: Document, variables: Variables, signal?: AbortSignal): Promise<object> {
  // Live queries pass a signal, and the cache updates them after a mutation. Any other query must not share a request from before the mutation.
  const key = JSON.stringify([getUserIdSilently(), document.text, variables, signal ? 0 : mutationCount])
  const request = pendingRequests.get(key) ?? createRequest(key, document, variables)
  request.sendAgain()
  request.callers++
  const onAbort = () => {
    if (--request.callers === 0) request.cancel()
  }
  signal?.addEventListener('abort', onAbort)
  const hasSignedOut = watchSignOut()
  try {
    const data = await request.data
    if (hasSignedOut()) throw new Error('The user has signed out')
    return data
  } finally {
    signal?.removeEventListener('abort', onAbort)
  }
}

/** Rejects and aborts all pending queries. */
export function cancelRequests() {
  for (const {cancel} of pendingRequests.values()) cancel()
}
