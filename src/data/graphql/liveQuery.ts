import {NetworkStatus, type ObservableQuery} from '@apollo/client/core'
import type {Variables} from './client'

export type LiveQueryState<Data> = {
  data?: Data
  /** Until the first answer, or its failure, has arrived. Refetches and further pages do not raise it again. */
  loading: boolean
  /** Of the last attempt; a new one takes it back only when it succeeds. */
  error?: Error
  /** Attempts that have failed since the last answer. */
  failures: number
}
export type LiveQueryHandlers<Data> = {
  /** Each answer to this query; not what other queries change in the store. */
  onCompleted?(data: Data): void
  onError?(failure: Error): void
}
export type FetchMore<Data> = {variables?: Variables; updateQuery(previous: Data, page: {fetchMoreResult: Data}): Data}
export type LiveQuery<Data> = {
  read(): LiveQueryState<Data>
  /** The request is sent for the first subscriber. */
  subscribe(onChange: () => void): () => void
  /** Completes with the answer or its failure, which `error` and `onError` tell. */
  refetch(): Promise<void>
  /** Rejects, without calling `updateQuery`, when the request fails. */
  fetchMore(o: FetchMore<Data>): Promise<unknown>
}

type Result<Data> = ObservableQuery.Result<Data>

/** One query with one set of variables, kept up to date by the store. */
export function liveQuery<Data>(query: ObservableQuery<Data>, handlers: () => LiveQueryHandlers<Data>): LiveQuery<Data> {
  let status: NetworkStatus = NetworkStatus.loading
  let state = next({loading: true, failures: 0}, query.getCurrentResult() as Result<Data>)

  function receive(result: Result<Data>) {
    const isAnswer = status === NetworkStatus.loading || status === NetworkStatus.refetch
    status = result.networkStatus
    state = next(state, result)
    if (!isAnswer) return
    if (status === NetworkStatus.ready) handlers().onCompleted?.(result.data as Data)
    if (status === NetworkStatus.error) handlers().onError?.(result.error as Error)
  }

  return {
    read: () => state,
    subscribe(onChange) {
      const subscription = query.subscribe(result => {
        const former = state
        receive(result as Result<Data>)
        if (state !== former) onChange()
      })
      return () => subscription.unsubscribe()
    },
    refetch: () =>
      query.refetch().then(
        () => undefined,
        () => undefined,
      ),
    fetchMore: ({variables, updateQuery}) => query.fetchMore({variables, updateQuery: updateQuery as never}),
  }
}

/** Keeps what is known while something is on its way or has failed. */
function next<Data>(state: LiveQueryState<Data>, {data = state.data as never, networkStatus, error}: Result<Data>): LiveQueryState<Data> {
  const isFailure = networkStatus === NetworkStatus.error && error !== state.error
  const isSettled = networkStatus === NetworkStatus.ready || networkStatus === NetworkStatus.error
  const now: LiveQueryState<Data> = {
    data: data as Data,
    loading: state.loading && !isSettled,
    error: isSettled ? error : state.error,
    failures: networkStatus === NetworkStatus.ready ? 0 : state.failures + (isFailure ? 1 : 0),
  }
  const isSame = Object.entries(now).every(([name, value]) => state[name as keyof typeof now] === value)
  return isSame ? state : now
}
