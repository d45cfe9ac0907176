import {useEffect, useMemo, useRef, useSyncExternalStore} from 'react'
import {useRetry} from '#/data/hooks/useRetry'
import type {Variables} from './document'
import {type LiveQuery, type LiveQueryHandlers, type LiveQueryState, liveQuery} from './liveQuery'

type Options<Data> = LiveQueryHandlers<Data> & {
  variables?: Variables
  /** Nothing is sent, and nothing counts as loading. */
  skip?: boolean
}

const nothing: LiveQueryState<never> = {loading: false, failures: 0}
const skipped: LiveQuery<never> = {
  read: () => nothing,
  subscribe: () => () => undefined,
  refetch: () => Promise.resolve(),
  fetchMore: () => Promise.resolve(),
}

/**
 * A query that lives as long as its component. New variables make it a new query. One that has failed with nothing to show asks again
 * by itself.
 */
export function useLiveQuery<Data>(document: string, {variables, skip = false, onCompleted, onError}: Options<Data> = {}) {
  const handlers = useRef<LiveQueryHandlers<Data>>({})
  useEffect(() => {
    handlers.current = {onCompleted, onError}
  })

  const variablesText = JSON.stringify(variables ?? {})
  const live = useMemo<LiveQuery<Data>>(() => {
    if (skip) return skipped
    return liveQuery({query: document, variables: JSON.parse(variablesText) as Variables}, () => handlers.current)
  }, [document, variablesText, skip])
  const state = useSyncExternalStore(live.subscribe, live.read, live.read)
  useRetry(state.failures > 0 && state.data === undefined, live.refetch)
  return {...state, refetch: live.refetch, fetchMore: live.fetchMore}
}
