import type {Off} from '#/platform/contract'
import {createListeners} from '#/platform/listeners'
import {documentOf, type Variables} from './document'
import {sendQuery} from './request'
import {type Dependencies, responseCache} from './responseCache'

export type LiveQueryState<Data> = {
  data?: Data
  /** True until the first request has succeeded or failed. Stays false during a refetch or `fetchMore`. */
  loading: boolean
  /** The error of the last attempt, until a later one succeeds. */
  error?: Error
  /** Failed attempts since the last success. */
  failures: number
}
export type LiveQueryHandlers<Data> = {
  /** Called for each response to this query, but not when other queries update the cache. */
  onCompleted?(data: Data): void
  onError?(failure: Error): void
}
export type LiveQuery<Data> = {
  read(): LiveQueryState<Data>
  /** The first subscriber triggers the request. */
  subscribe(onChange: () => void): Off
  /** Always resolves: `error` and `onError` report a failure. */
  refetch(): Promise<void>
  /** Requests another page with these variables, which the cache adds to the list. Rejects if the request fails. */
  fetchMore(next: Variables): Promise<void>
}

function overlap(some: Dependencies, others: Dependencies) {
  for (const dependency of some) if (others.has(dependency)) return true
  return false
}

const activeRefetches = new Set<() => Promise<void>>()
/** Refetches all queries that have a subscriber. */
export const refetchAll = () => Promise.all([...activeRefetches].map(refetch => refetch()))

/** Stale-while-revalidate: starts with the cached data, always refetches, and then follows all changes in the cache. */
export function liveQuery<Data>({query, variables = {}}: {query: string; variables?: Variables}, handlers: () => LiveQueryHandlers<Data>): LiveQuery<Data> {
  const document = documentOf(query)
  const listeners = createListeners()
  let attempt = new AbortController()
  let dependencies: Dependencies = new Set()
  let isWriting = false
  let state: LiveQueryState<Data> = {data: readCache(), loading: true, failures: 0}

  function readCache(before?: Data) {
    dependencies = new Set()
    return responseCache.read(document, variables, before, dependencies)
  }
  function setState(changes: Partial<LiveQueryState<Data>>) {
    const next = {...state, ...changes}
    if (Object.entries(next).every(([name, value]) => state[name as keyof typeof next] === value)) return
    state = next
    listeners.notify()
  }
  function writeCache(response: object) {
    isWriting = true // ignores the cache's change event: the caller sets the whole state at once
    responseCache.write(document, variables, response)
    isWriting = false
    return readCache(state.data) ?? (response as Data)
  }

  function refetch() {
    const previous = attempt
    attempt = new AbortController()
    const {signal} = attempt
    const onData = (response: object) => {
      if (signal.aborted) return
      const data = writeCache(response)
      setState({data, loading: false, error: undefined, failures: 0})
      handlers().onCompleted?.(data)
    }
    const onFailure = (error: Error) => {
      if (signal.aborted) return
      setState({loading: false, error, failures: state.failures + 1})
      handlers().onError?.(error)
    }
    const request = sendQuery(document, variables, signal).then(onData, onFailure)
    previous.abort() // only now, because both may share a request, which is cancelled without callers
    return request
  }

  function start(): Off {
    const updateFromCache = () => {
      const data = readCache(state.data)
      if (data !== undefined && data !== state.data) setState({data, error: undefined, failures: 0})
    }
    const off = responseCache.onChange(changed => void (!isWriting && overlap(dependencies, changed) && updateFromCache()))
    activeRefetches.add(refetch)
    updateFromCache()
    void refetch()
    return () => {
      attempt.abort()
      off()
      activeRefetches.delete(refetch)
    }
  }

  let stop: Off | undefined
  let subscribers = 0
  return {
    read: () => state,
    subscribe(onChange) {
      const off = listeners.add(onChange)
      if (subscribers++ === 0) stop = start()
      return () => {
        off()
        if (--subscribers === 0) stop?.()
      }
    },
    refetch,
    async fetchMore(next) {
      responseCache.write(document, variables, await sendQuery(document, {...variables, ...next}), next)
    },
  }
}
