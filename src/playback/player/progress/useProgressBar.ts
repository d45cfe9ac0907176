import {formatDuration, getMinutesRemaining} from '#/data/content/displayTexts'
import {getEpisodeProgress, isEpisodeComplete} from '#/data/content/progress'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isCurrentEpisode} from '#/data/store/selectors'
import {getPosition} from '../calculations'

/** How an episode's card shows its progress, which moves while the player has the episode. */
export function useProgressBar(episode: Episode | null | undefined, isPlusUser: boolean) {
  const isControlledByAudioPlayer = useAppSelector(state => isCurrentEpisode(state, episode?.id))
  const percentageCompleted = useAppSelector(({audioPlayer}) => (isControlledByAudioPlayer ? audioPlayer.percentageCompleted : getEpisodeProgress(episode)))
  const progressPercent = Math.round(percentageCompleted)

  const duration = formatDuration(episode?.duration, episode?.durationPlus, isPlusUser) ?? 0
  // By the exact figure, as rows and cards do: a rounded one is heard too early, and minutes away in a long episode.
  const isMarkedPlayed = isEpisodeComplete({episode, percentageCompleted})
  return {
    isProgressBarVisible: isControlledByAudioPlayer || (progressPercent > 0 && !isMarkedPlayed),
    progressPercent,
    isMarkedPlayed,
    timeRemaining: getMinutesRemaining({position: getPosition(percentageCompleted, duration), duration}),
    isControlledByAudioPlayer,
  }
}
