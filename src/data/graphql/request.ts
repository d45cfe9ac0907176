import {AUTOMATION_HEADER, GRAPHQL_ENDPOINT} from '#/core/env'
import {stringifyGraphQLRequestForEmbrace} from '#/core/logger/requestText'
import {getJwtToken, getUserIdSilently, watchSignOut} from '#/data/session/currentUser'
import {sendWithToken} from '#/data/session/sendWithToken'
import {hasPassed} from '#/platform/clock/clock'
import {fetchWithStallTimeout} from '#/platform/network/fetchWithStallTimeout'
import type {Document, Variables} from './document'
import {validateData} from './validateResponse'

type Sending = {signal?: AbortSignal; onArrival?(): void}

type Answer = {data?: unknown; errors?: {message?: string}[]}

/** Rejects with the server's words when it refuses. */
export async function answerIn(response: Response): Promise<unknown> {
  const {data, errors} = (await response.json().catch((failure: unknown) => {
    if (response.ok) throw failure
    return {}
  })) as Answer
  if (errors?.length) throw Object.assign(new Error(errors.map(({message}) => message).join('\n')), {errors})
  if (!response.ok) throw new Error(`The server answered with status ${response.status}`)
  return data
}

async function send({name, text, fields}: Document, variables: Variables, {signal, onArrival}: Sending = {}): Promise<object> {
  const request = {
    method: 'POST',
    headers: {
      'content-type': 'application/json',
      // Names the operation in the monitoring service's network records.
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
  return validateData(fields, await answerIn(response))
}

let changes = 0

/** Sends a mutation. */
export const sendChange = (document: Document, variables: Variables, signal?: AbortSignal) =>
  send(document, variables, {signal}).finally(() => {
    changes++
  })

const FRESH_MS = 3000

type UnderWay = {answer: Promise<object>; waiting: number; sendAgain(): void; end(failure?: unknown): void}
const underWay = new Map<string, UnderWay>()

function begin(question: string, document: Document, variables: Variables): UnderWay {
  const ending = new AbortController()
  let awaited = 0
  let sentAt = 0
  let isArriving = false
  let resolve: (answer: object) => void = () => undefined
  let reject: (failure: unknown) => void = () => undefined
  const answer = new Promise<object>((...settle) => {
    ;[resolve, reject] = settle
  })
  const onArrival = () => {
    isArriving = true
  }
  const end = (failure: unknown = new Error('The request was given up')) => {
    if (underWay.get(question) === request) underWay.delete(question)
    reject(failure)
    ending.abort()
  }
  const take = (data: object) => {
    resolve(data)
    end() // what was sent besides
  }
  const fail = (failure: unknown) => {
    isArriving = false
    // A request that fails leaves it to those sent after it.
    if (--awaited === 0) end(failure)
  }
  const request: UnderWay = {
    answer,
    waiting: 0,
    sendAgain() {
      if (isArriving || !hasPassed(FRESH_MS, sentAt)) return
      sentAt = Date.now()
      awaited++
      send(document, variables, {onArrival, signal: ending.signal}).then(take, fail)
    },
    end,
  }
  underWay.set(question, request)
  return request
}

/**
 * On the road answers get lost. Who asks the same at the same time shares a request. Who asks again later has it sent anew,
 * unless its answer is arriving by then, and the first answer is for all. It is given up when all who wait for it have left.
 */
export async function ask(document: Document, variables: Variables, left?: AbortSignal): Promise<object> {
  // Screens hear of changes from the store. Whoever asks but once must not get an answer that left before the last change.
  const question = JSON.stringify([getUserIdSilently(), document.text, variables, left ? 0 : changes])
  const request = underWay.get(question) ?? begin(question, document, variables)
  request.sendAgain()
  request.waiting++
  const leave = () => {
    if (--request.waiting === 0) request.end()
  }
  left?.addEventListener('abort', leave)
  const hasSignedOut = watchSignOut()
  try {
    const answer = await request.answer
    if (hasSignedOut()) throw new Error('The listener has left')
    return answer
  } finally {
    left?.removeEventListener('abort', leave)
  }
}

/** Whoever waits for an answer hears of a failure instead. */
export function endRequests() {
  for (const {end} of underWay.values()) end()
}
