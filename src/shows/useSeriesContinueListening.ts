import {useNextSequentialEpisode} from '#/data/api/episodes'
import {useContinueListeningCard} from '#/data/api/listeningHistory'
import {formatDuration} from '#/data/content/displayTexts'
import {isEpisodeComplete} from '#/data/content/progress'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {getProgress, isEpisodeHeard, isLocked} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'

/** Seconds. */
export function getTimeLeft({episode, percentageCompleted, isEntitled}: {episode: Episode; percentageCompleted: number; isEntitled: boolean}): number {
  const duration = formatDuration(episode.duration, episode.durationPlus, isEntitled) ?? 0
  return Math.min(Math.max(duration * (1 - percentageCompleted / 100), 0), duration)
}

type Choice = {episode?: Episode | null; percentageCompleted: number; loading: boolean}
const nothing = (loading: boolean): Choice => ({percentageCompleted: 0, loading})

/** The episode of a show to go on with: the one in the player, the one heard last, or the one after it. */
export function useSeriesContinueListening({seriesID}: {seriesID?: string}): Choice {
  const isEntitled = useIsEntitled()
  const inPlayer = useAppSelector(({audioPlayer: {currentEpisode}}) => (seriesID && currentEpisode?.series?.id === seriesID ? currentEpisode : null))
  const heardInPlayer = useAppSelector(
    ({audioPlayer}) => (inPlayer ? audioPlayer.percentageCompleted : 0),
    // The player reports every second; here only whole minutes and the end are told.
    (before, now) => {
      const minutes = (percentageCompleted: number) => Math.floor(getTimeLeft({episode: inPlayer as Episode, percentageCompleted, isEntitled}) / 60)
      const isFinished = (percentageCompleted: number) => isEpisodeComplete({percentageCompleted})
      return before === now || (inPlayer !== null && minutes(before) === minutes(now) && isFinished(before) === isFinished(now))
    },
  )
  // An episode may have been heard to its end, or marked, since the server was asked.
  const unfinished = useAppSelector(state =>
    state.listeningHistory.continueListeningEpisodes.find(episode => episode.seriesID === seriesID && !isEpisodeHeard(state, episode)),
  )
  const heardOfUnfinished = useAppSelector(state => getProgress(state, unfinished))
  const isKnown = Boolean(inPlayer || heardOfUnfinished)
  const {history, loading: isAsking} = useContinueListeningCard({seriesID, skip: isKnown})
  const heardOfLast = useAppSelector(state => getProgress(state, history?.episode, history))

  const [candidate, heard] = inPlayer
    ? [inPlayer, heardInPlayer]
    : isKnown
      ? [unfinished, heardOfUnfinished]
      : [heardOfLast ? history?.episode : null, heardOfLast]
  const isFinished = Boolean(candidate) && isEpisodeComplete({episode: candidate, percentageCompleted: heard})
  const next = useNextSequentialEpisode({episodeID: candidate?.id, seriesID, skip: !isFinished})
  const heardOfNext = useAppSelector(state => getProgress(state, next.episode))

  const episode = isFinished ? next.episode : candidate
  const isOutOfReach = useAppSelector(state => !episode || isLocked(state, episode))

  if (isAsking || (isFinished && next.loading)) return nothing(true)
  if (!episode || isOutOfReach) return nothing(false)
  return {episode, percentageCompleted: isFinished ? heardOfNext : heard, loading: false}
}
