import {watchSignOut} from '#/data/session/currentUser'
import {onSignOut} from '#/data/session/signOutHooks'
import type {Off} from '#/platform/contract'
import {documentOf, type Variables} from './document'
import {refetchAll} from './liveQuery'
import {openSubscription} from './realtime'
import {cancelRequests, sendMutation, sendQuery} from './request'
import {responseCache} from './responseCache'
import {validateData} from './validateResponse'

export type FetchPolicy = 'cache-first' | 'network-only' | 'no-cache'

type Query = {query: string; variables?: Variables; fetchPolicy?: FetchPolicy}
type Mutation = {
  mutation: string
  variables?: Variables
  fetchPolicy?: 'no-cache'
  /** Aborts the request, so that it cannot reach the server after the caller has given up. */
  signal?: AbortSignal
}
type Subscription = {query: string; variables?: Variables}
type Observer<Data> = {
  /** From now on, no update is missed. */
  start?(): void
  next(result: {data: Data}): void
  error(failure: object): void
}

function clearStore() {
  cancelRequests()
  responseCache.clear()
}

/**
 * The GraphQL client of the signed-in user. Documents are strings. A failed operation rejects with the server's error messages.
 * Results are shared with the cache: copy an array before sorting it.
 */
export const graphqlClient = {
  async query<Data>({query, variables = {}, fetchPolicy = 'cache-first'}: Query): Promise<{data: Data}> {
    const document = documentOf(query)
    const cached = fetchPolicy === 'cache-first' ? responseCache.read<Data>(document, variables) : undefined
    if (cached) return {data: cached}
    const data = await sendQuery(document, variables)
    if (fetchPolicy === 'no-cache') return {data: data as Data}
    responseCache.write(document, variables, data)
    return {data: responseCache.read<Data>(document, variables) ?? (data as Data)}
  },
  async mutate<Data>({mutation, variables = {}, fetchPolicy, signal}: Mutation): Promise<{data: Data}> {
    const document = documentOf(mutation)
    const hasSignedOut = watchSignOut()
    const data = await sendMutation(document, variables, signal)
    if (fetchPolicy !== 'no-cache' && !hasSignedOut()) responseCache.write(document, variables, data)
    return {data: data as Data}
  },
  /** Calls `next` for each update, until unsubscribed or failed. */
  subscribe<Data>({query, variables = {}}: Subscription, {start, next, error}: Observer<Data>): {unsubscribe: Off} {
    const document = documentOf(query)
    const onData = (data: object) => {
      responseCache.write(document, variables, data)
      next({data: data as Data})
    }
    return {unsubscribe: openSubscription(document, variables, {start, next: onData, error})}
  },
  /** Validates the response of another service in the same way as GraphQL responses. Drops all fields that are not in `fields`. */
  check: <Data>(fields: string, response: unknown) => validateData(documentOf(`{${fields}}`).fields, response) as Data,
  extract: responseCache.extract,
  /** Clears the cache and cancels pending queries, so that the next user sees none of the data. */
  clearStore,
  /** Clears the cache and refetches the queries of all mounted screens. */
  async resetStore(): Promise<void> {
    clearStore()
    await refetchAll()
  },
}

onSignOut({name: 'GraphQL store', forget: clearStore})
