import {useEffect} from 'react'
import {SEARCH_HISTORY_ASYNC_STORAGE_VERSION} from '#/core/env'
import {debug} from '#/core/logger/logger'
import {getModeInForce} from '#/data/content/appMode'
import {rehydrateSearchHistory} from '#/data/search/searchHistory'
import {useUserId} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'

/** Loads the recent searches of the current user and app mode into the store. */
export function SearchHistoryManager() {
  const dispatch = useAppDispatch()
  const userId = useUserId()
  const mode = useAppSelector(state => getModeInForce(state.appMode))
  useEffect(() => debug(`SearchHistoryManager storageVersion: ${SEARCH_HISTORY_ASYNC_STORAGE_VERSION}`), [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: there is a list for each user and mode
  useEffect(() => void dispatch(rehydrateSearchHistory()), [dispatch, userId, mode])
  return null
}
