import {useNextSequentialEpisode} from '#/data/api/episodes'
import {useContinueListeningCard} from '#/data/api/listeningHistory'
import {formatDuration} from '#/data/content/displayTexts'
import {isEpisodeComplete} from '#/data/content/progress'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {getProgress, isEpisodeHeard, isLocked} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'

/** In seconds. */
export function getTimeLeft({episode, percentageCompleted, isEntitled}: {episode: Episode; percentageCompleted: number; isEntitled: boolean}): number {
  const duration = formatDuration(episode.duration, episode.durationPlus, isEntitled) ?? 0
  return Math.min(Math.max(duration * (1 - percentageCompleted / 100), 0), duration)
}

type Choice = {episode?: Episode | null; percentageCompleted: number; loading: boolean}
const noEpisode = (loading: boolean): Choice => ({percentageCompleted: 0, loading})

/** The episode to continue in a show: the one in the player, else the last one played, or the next one if that is finished. */
export function useSeriesContinueListening({seriesID}: {seriesID?: string}): Choice {
  const isEntitled = useIsEntitled()
  const inPlayer = useAppSelector(({audioPlayer: {currentEpisode}}) => (seriesID && currentEpisode?.series?.id === seriesID ? currentEpisode : null))
  const playerProgress = useAppSelector(
    ({audioPlayer}) => (inPlayer ? audioPlayer.percentageCompleted : 0),
    // The progress changes every second, but only re-render for whole minutes and at the end.
    (before, now) => {
      const minutes = (percentageCompleted: number) => Math.floor(getTimeLeft({episode: inPlayer as Episode, percentageCompleted, isEntitled}) / 60)
      const isFinished = (percentageCompleted: number) => isEpisodeComplete({percentageCompleted})
      return before === now || (inPlayer !== null && minutes(before) === minutes(now) && isFinished(before) === isFinished(now))
    },
  )
  // Episodes may have been finished or marked as played since the list was fetched.
  const unfinished = useAppSelector(state =>
    state.listeningHistory.continueListeningEpisodes.find(episode => episode.seriesID === seriesID && !isEpisodeHeard(state, episode)),
  )
  const unfinishedProgress = useAppSelector(state => getProgress(state, unfinished))
  const isKnown = Boolean(inPlayer || unfinishedProgress)
  const {history, loading: isLoadingHistory} = useContinueListeningCard({seriesID, skip: isKnown})
  const lastProgress = useAppSelector(state => getProgress(state, history?.episode, history))

  const [candidate, candidateProgress] = inPlayer
    ? [inPlayer, playerProgress]
    : isKnown
      ? [unfinished, unfinishedProgress]
      : [lastProgress ? history?.episode : null, lastProgress]
  const isFinished = Boolean(candidate) && isEpisodeComplete({episode: candidate, percentageCompleted: candidateProgress})
  const next = useNextSequentialEpisode({episodeID: candidate?.id, seriesID, skip: !isFinished})
  const nextProgress = useAppSelector(state => getProgress(state, next.episode))

  const episode = isFinished ? next.episode : candidate
  const isUnavailable = useAppSelector(state => !episode || isLocked(state, episode))

  if (isLoadingHistory || (isFinished && next.loading)) return noEpisode(true)
  if (!episode || isUnavailable) return noEpisode(false)
  return {episode, percentageCompleted: isFinished ? nextProgress : candidateProgress, loading: false}
}
