import {whenListenerLeaves} from '#/data/session/leaving'

export type Variables = Record<string, unknown>
export type FetchPolicy = 'cache-first' | 'network-only' | 'no-cache'

export type Query = {query: string; variables?: Variables; fetchPolicy?: FetchPolicy}
export type LiveOptions = {query: string; variables?: Variables; fetchPolicy?: FetchPolicy | 'cache-and-network'}
export type Mutation = {
  mutation: string
  variables?: Variables
  fetchPolicy?: 'no-cache'
  /** Ends the request, also on its way: one that was given up must not arrive later. */
  signal?: AbortSignal
}
export type Subscription = {query: string; variables?: Variables}
export type Observer<Data> = {next(answer: {data?: Data}): void; error(failure: object): void}

type Library = typeof import('./library')
let library: Library | undefined

/** The library is as large as all that a first screen needs, and no first screen needs it: it comes with the first request. */
export async function loadLibrary(): Promise<Library> {
  library ??= await import('./library')
  return library
}

export const loadedLibrary = (): Library | undefined => library

/**
 * The listener's way to the GraphQL API. Documents are texts. A refused or failed operation rejects with the server's messages.
 * What a query gives is shared with all other readers of the store: copy a list before sorting it.
 */
export const graphqlClient = {
  /** "cache-first" unless told otherwise. */
  query: async <Data>(o: Query): Promise<{data: Data}> => (await loadLibrary()).query<Data>(o),
  mutate: async <Data>(o: Mutation): Promise<{data: Data}> => (await loadLibrary()).mutate<Data>(o),
  /** Tells each update until it is ended or fails. */
  subscribe<Data>(o: Subscription, observer: Observer<Data>): {unsubscribe(): void} {
    let running: {unsubscribe(): void} | undefined
    let isEnded = false
    loadLibrary()
      .then(({subscribe}) => {
        if (!isEnded) running = subscribe(o, observer)
      })
      .catch(observer.error)
    return {
      unsubscribe() {
        isEnded = true
        running?.unsubscribe()
      },
    }
  },
  /** What another service has answered, held against the fields that are wanted of it, as answers to documents are. Others are left out. */
  check: async <Data>(fields: string, answer: unknown): Promise<Data> => (await loadLibrary()).check<Data>(fields, answer),
  /** The whole store. */
  extract: async () => (await loadLibrary()).extract(),
  /** Empties the store and drops the answers under way, so that nothing reaches the next listener. */
  clearStore: async (): Promise<void> => (await loadLibrary()).clearStore(),
  /** Empties the store and asks anew for what the mounted screens show. */
  resetStore: async (): Promise<void> => (await loadLibrary()).resetStore(),
}

whenListenerLeaves({name: 'GraphQL store', forget: () => loadedLibrary()?.clearStore()})
