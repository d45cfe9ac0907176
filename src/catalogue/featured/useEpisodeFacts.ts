import {useMemo} from 'react'
import {formatDuration, getDurationDisplay, getEpisodeMetadata} from '#/data/content/displayTexts'
import {episodeHasVideo} from '#/data/content/media'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isVideoEnabled} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'

/** Display texts for an episode card. They depend on whether the user has Plus. */
export function useEpisodeFacts(episode: Episode, shortLabels = true) {
  const isPlusUser = useIsEntitled()
  const isEnabled = useAppSelector(isVideoEnabled)
  return useMemo(() => {
    const seconds = formatDuration(episode.duration, episode.durationPlus, isPlusUser)
    return {
      isPlusUser,
      hasVideo: isEnabled && episodeHasVideo({episode}),
      metadata: getEpisodeMetadata({episode, isPlusUser, shortLabels}),
      duration: getDurationDisplay(seconds),
      spokenDuration: getDurationDisplay(seconds, true) ?? undefined,
    }
  }, [episode, isPlusUser, isEnabled, shortLabels])
}
