import {useEffect, useMemo, useRef, useSyncExternalStore} from 'react'
import {useRetry} from '#/data/hooks/useRetry'
import type {Variables} from './document'
import {type LiveQuery, type LiveQueryHandlers, type LiveQueryState, liveQuery} from './liveQuery'

type Options<Data> = LiveQueryHandlers<Data> & {
  variables?: Variables
  /** Sends no request; `loading` is false. */
  skip?: boolean
}

const idleState: LiveQueryState<never> = {loading: false, failures: 0}
const skipped: LiveQuery<never> = {
  read: () => idleState,
  subscribe: () => () => undefined,
  refetch: () => Promise.resolve(),
  fetchMore: () => Promise.resolve(),
}

/** Runs a live query while the component is mounted. New variables start a new one. Retries automatically after a failure if there is no data. */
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
