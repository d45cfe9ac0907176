import {useCallback, useEffect, useState} from 'react'
import {SHORT_ABSENCE_MS, useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_FILTER_CONTINUE_LISTENING} from '#/data/content/collectionTypes'
import type {ScreenContentCollection} from '#/data/content/records'
import {useRetry} from '#/data/hooks/useRetry'
import {SCREEN_HOME} from '#/data/screens'
import {fetchAndSetContinueListeningEpisodes} from '#/data/store/actions/continueListening'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'

const TYPES: unknown[] = [COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_FILTER_CONTINUE_LISTENING]

/**
 * Keeps the "Continue Listening" episodes up to date while the home screen has a row for them. The first request runs in parallel with the
 * screen's own, so that this row is ready together with the others. Returns whether the first request is still pending.
 */
export function useContinueListening(rows: readonly ScreenContentCollection[]): boolean {
  const dispatch = useAppDispatch()
  const hasRow = rows.length === 0 || rows.some(({contentCollection}) => TYPES.includes(contentCollection?.type))
  const isFocused = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME)
  const trackEnded = useAppSelector(state => state.audioPlayer.trackEnded)
  const numInitialEpisodes = useAppSelector(state => state.config.continue_listening.num_initial_episodes)
  const hasList = useAppSelector(state => state.listeningHistory.hasSetContinueListening)
  const [hasLoaded, setHasLoaded] = useState(false)

  const load = useCallback(
    () => dispatch(fetchAndSetContinueListeningEpisodes({numInitialEpisodes})).finally(() => setHasLoaded(true)),
    [dispatch, numInitialEpisodes],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies(trackEnded): an episode that has ended leaves the row
  useEffect(() => {
    if (hasRow && isFocused) void load()
  }, [load, hasRow, isFocused, trackEnded])
  useRetry(hasRow && isFocused && hasLoaded && !hasList, load)
  // On any screen: all cards show the progress in this list if it is newer than theirs.
  useRefetchOnReturn(() => hasRow && load(), SHORT_ABSENCE_MS)

  return !hasList && !hasLoaded
}
