import {useCallback, useEffect, useState} from 'react'
import {useRefetchOnReturn} from '#/core/hooks/useRefetchOnReturn'
import {COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_FILTER_CONTINUE_LISTENING} from '#/data/content/collectionTypes'
import type {ScreenContentCollection} from '#/data/content/records'
import {useRetry} from '#/data/hooks/useRetry'
import {SCREEN_HOME} from '#/data/screens'
import {fetchAndSetContinueListeningEpisodes} from '#/data/store/actions/continueListening'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'

const TYPES: unknown[] = [COLLECTION_TYPE_CONTINUE_LISTENING, COLLECTION_TYPE_FILTER_CONTINUE_LISTENING]

/**
 * Keeps the started episodes up to date while the home screen has a row for them. The first request leaves beside the
 * screen's own, so that the row has its cards when the others appear. Tells whether that first answer is still awaited.
 */
export function useContinueListening(rows: readonly ScreenContentCollection[]): boolean {
  const dispatch = useAppDispatch()
  const isWanted = rows.length === 0 || rows.some(({contentCollection}) => TYPES.includes(contentCollection?.type))
  const isFocused = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME)
  const trackEnded = useAppSelector(state => state.audioPlayer.trackEnded)
  const numInitialEpisodes = useAppSelector(state => state.config.continue_listening.num_initial_episodes)
  const hasList = useAppSelector(state => state.listeningHistory.hasSetContinueListening)
  const [isAnswered, setIsAnswered] = useState(false)

  const load = useCallback(
    () => dispatch(fetchAndSetContinueListeningEpisodes({numInitialEpisodes})).finally(() => setIsAnswered(true)),
    [dispatch, numInitialEpisodes],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies(trackEnded): an episode that has ended leaves the row
  useEffect(() => {
    if (isWanted && isFocused) void load()
  }, [load, isWanted, isFocused, trackEnded])
  useRetry(isWanted && isFocused && isAnswered && !hasList, load)
  // Meanwhile something may have been heard on another device.
  useRefetchOnReturn(() => isWanted && isFocused && load())

  return !hasList && !isAnswered
}
