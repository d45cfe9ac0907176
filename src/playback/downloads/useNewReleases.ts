import {useCallback, useEffect, useState} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {useRetry} from '#/data/hooks/useRetry'
import {useUserId} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {timer} from '#/platform/timer/timer'
import {ONE_HOUR} from './commands'
import {forgetNewReleases, getNewReleases, getPermissions, log, stopNewReleases} from './newReleases'
import {getPendingReleases} from './pendingReleases'

/** Checks for new episodes once automatic downloads are permitted, then every hour. */
export function useNewReleases() {
  const dispatch = useAppDispatch()
  const user = useUserId()
  const permission = useAppSelector(getPermissions)
  const isGranted = permission === 'granted'
  const [hasFailed, setHasFailed] = useState(false)
  const check = useCallback(async () => setHasFailed(!(await dispatch(getNewReleases()))), [dispatch])
  useRetry(isGranted && hasFailed, check)

  // biome-ignore lint/correctness/useExhaustiveDependencies(user): another user follows other shows
  useEffect(() => {
    if (!isGranted) return log('Auto-downloads permissions NOT granted')
    log('Auto-downloads permissions granted')
    void check()
    log(`Query interval started ${ONE_HOUR}`)
    const interval = timer.setInterval(() => void check(), ONE_HOUR)
    return () => {
      log('Query interval stopped')
      timer.clearInterval(interval)
    }
  }, [isGranted, check, user])

  const isSwitchedOff = useAppSelector(state => !state.settings.settings.downloadsNewEpisodes)
  useNonInitialEffect(() => {
    if (isSwitchedOff) dispatch(forgetNewReleases())
  }, [dispatch, isSwitchedOff])

  // Depends on the pending episodes too: they are loaded with the stored settings, which may leave the permission unchanged.
  const hasPending = useAppSelector(state => getPendingReleases(state).length > 0)
  const isRefused = permission === 'refused' && hasPending
  useEffect(() => {
    if (isRefused) dispatch(stopNewReleases())
  }, [dispatch, isRefused])
}
