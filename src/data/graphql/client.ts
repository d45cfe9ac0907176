import {watchSignOut} from '#/data/session/currentUser'
import {onSignOut} from '#/data/session/signOutHooks'
import type {Off} from '#/platform/contract'
import {documentOf, type Variables} from './document'
import {refetchAll} from './liveQuery'
import {listen} from './realtime'
import {ask, endRequests, sendChange} from './request'
import {answers} from './responseCache'
import {validateData} from './validateResponse'

export type FetchPolicy = 'cache-first' | 'network-only' | 'no-cache'

type Query = {query: string; variables?: Variables; fetchPolicy?: FetchPolicy}
type Mutation = {
  mutation: string
  variables?: Variables
  fetchPolicy?: 'no-cache'
  /** Ends the request, also on its way: one that was given up must not arrive later. */
  signal?: AbortSignal
}
type Subscription = {query: string; variables?: Variables}
type Observer<Data> = {next(answer: {data: Data}): void; error(failure: object): void}

function clearStore() {
  endRequests()
  answers.clear()
}

/**
 * The listener's way to the GraphQL API. Documents are texts. A refused or failed operation rejects with the server's messages.
 * What a query gives is shared with all other readers of the store: copy a list before sorting it.
 */
export const graphqlClient = {
  /** "cache-first" unless told otherwise. */
  async query<Data>({query, variables = {}, fetchPolicy = 'cache-first'}: Query): Promise<{data: Data}> {
    const document = documentOf(query)
    const known = fetchPolicy === 'cache-first' ? answers.read<Data>(document, variables) : undefined
    if (known) return {data: known}
    const answer = await ask(document, variables)
    if (fetchPolicy === 'no-cache') return {data: answer as Data}
    answers.write(document, variables, answer)
    return {data: answers.read<Data>(document, variables) ?? (answer as Data)}
  },
  async mutate<Data>({mutation, variables = {}, fetchPolicy, signal}: Mutation): Promise<{data: Data}> {
    const document = documentOf(mutation)
    const hasLeft = watchSignOut()
    const answer = await sendChange(document, variables, signal)
    if (fetchPolicy !== 'no-cache' && !hasLeft()) answers.write(document, variables, answer)
    return {data: answer as Data}
  },
  /** Tells each update until it is ended or fails. */
  subscribe<Data>({query, variables = {}}: Subscription, {next, error}: Observer<Data>): {unsubscribe: Off} {
    const document = documentOf(query)
    const take = (data: object) => {
      answers.write(document, variables, data)
      next({data: data as Data})
    }
    return {unsubscribe: listen(document, variables, {next: take, error})}
  },
  /** What another service has answered, held against the fields that are wanted of it, as answers to documents are. Others are left out. */
  check: <Data>(fields: string, answer: unknown) => validateData(documentOf(`{${fields}}`).fields, answer) as Data,
  /** The whole store. */
  extract: answers.extract,
  /** Empties the store and drops the answers under way, so that nothing reaches the next listener. */
  clearStore,
  /** Empties the store and asks anew for what the mounted screens show. */
  async resetStore(): Promise<void> {
    clearStore()
    await refetchAll()
  },
}

onSignOut({name: 'GraphQL store', forget: clearStore})
