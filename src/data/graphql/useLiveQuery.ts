import {useEffect, useMemo, useRef, useSyncExternalStore} from 'react'
import type {FetchPolicy, Variables} from './client'
import {type LiveQuery, type LiveQueryHandlers, liveQuery} from './liveQuery'

type Options<Data> = LiveQueryHandlers<Data> & {
  variables?: Variables
  fetchPolicy?: FetchPolicy | 'cache-and-network'
  /** Nothing is sent, and nothing counts as loading. */
  skip?: boolean
}

const skippedState = {loading: false}
const skipped: LiveQuery<never> = {
  read: () => skippedState,
  subscribe: () => () => undefined,
  refetch: () => Promise.resolve(),
  fetchMore: () => Promise.resolve(),
}

/** A query that lives as long as its component. New variables make it a new query. */
export function useLiveQuery<Data>(document: string, {variables, fetchPolicy, skip = false, onCompleted, onError}: Options<Data> = {}) {
  const handlers = useRef<LiveQueryHandlers<Data>>({})
  useEffect(() => {
    handlers.current = {onCompleted, onError}
  })

  const variablesText = JSON.stringify(variables ?? {})
  const live = useMemo<LiveQuery<Data>>(
    () => (skip ? skipped : liveQuery({query: document, variables: JSON.parse(variablesText), fetchPolicy}, () => handlers.current)),
    [document, variablesText, fetchPolicy, skip],
  )
  const state = useSyncExternalStore(live.subscribe, live.read, live.read)
  return {...state, refetch: live.refetch, fetchMore: live.fetchMore}
}
