import {useEffect, useMemo, useRef, useState, useSyncExternalStore} from 'react'
import {useRepetition} from '#/core/hooks/useRepetition'
import {type FetchPolicy, loadedLibrary, loadLibrary, type Variables} from './client'
import type {LiveQuery, LiveQueryHandlers, LiveQueryState} from './liveQuery'

type Options<Data> = LiveQueryHandlers<Data> & {
  variables?: Variables
  fetchPolicy?: FetchPolicy | 'cache-and-network'
  /** Nothing is sent, and nothing counts as loading. */
  skip?: boolean
}

const resting = (state: LiveQueryState<never>): LiveQuery<never> => ({
  read: () => state,
  subscribe: () => () => undefined,
  refetch: () => Promise.resolve(),
  fetchMore: () => Promise.resolve(),
})
const skipped = resting({loading: false, failures: 0})
const waiting = resting({loading: true, failures: 0})

/** Only the first screen of a start finds it missing. */
function useLibrary() {
  const [library, setLibrary] = useState(loadedLibrary)
  useEffect(() => {
    if (library) return
    const fail = (failure: unknown) =>
      setLibrary(() => {
        throw failure // into the error screen, whose button loads everything anew
      })
    loadLibrary().then(setLibrary, fail)
  }, [library])
  return library
}

/**
 * A query that lives as long as its component. New variables make it a new query. One that has failed with nothing to show asks again
 * by itself.
 */
export function useLiveQuery<Data>(document: string, {variables, fetchPolicy, skip = false, onCompleted, onError}: Options<Data> = {}) {
  const handlers = useRef<LiveQueryHandlers<Data>>({})
  useEffect(() => {
    handlers.current = {onCompleted, onError}
  })

  const library = useLibrary()
  const variablesText = JSON.stringify(variables ?? {})
  const live = useMemo<LiveQuery<Data>>(() => {
    if (skip) return skipped
    return library?.watch({query: document, variables: JSON.parse(variablesText), fetchPolicy}, () => handlers.current) ?? waiting
  }, [library, document, variablesText, fetchPolicy, skip])
  const state = useSyncExternalStore(live.subscribe, live.read, live.read)
  useRepetition(state.failures > 0 && state.data === undefined, live.refetch)
  return {...state, refetch: live.refetch, fetchMore: live.fetchMore}
}
