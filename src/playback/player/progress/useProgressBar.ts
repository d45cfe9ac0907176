import {formatDuration, getMinutesRemaining} from '#/data/content/displayTexts'
import {getEpisodeProgress, isEpisodeComplete} from '#/data/content/progress'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isCurrentEpisode} from '#/data/store/selectors'
import {getPosition} from '../calculations'

/** Progress for an episode's card; it updates live while the episode is in the player. */
export function useProgressBar(episode: Episode | null | undefined, isPlusUser: boolean) {
  const isControlledByAudioPlayer = useAppSelector(state => isCurrentEpisode(state, episode?.id))
  const percentageCompleted = useAppSelector(({audioPlayer}) => (isControlledByAudioPlayer ? audioPlayer.percentageCompleted : getEpisodeProgress(episode)))
  const progressPercent = Math.round(percentageCompleted)

  const duration = formatDuration(episode?.duration, episode?.durationPlus, isPlusUser) ?? 0
  // Uses the exact percentage, like rows and cards do. A rounded one would mark long episodes as played minutes too early.
  const isMarkedPlayed = isEpisodeComplete({episode, percentageCompleted})
  return {
    isProgressBarVisible: isControlledByAudioPlayer || (progressPercent > 0 && !isMarkedPlayed),
    progressPercent,
    isMarkedPlayed,
    timeRemaining: getMinutesRemaining({position: getPosition(percentageCompleted, duration), duration}),
    isControlledByAudioPlayer,
  }
}
