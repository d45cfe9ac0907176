import {EPISODE_TYPE_BONUS, EPISODE_TYPE_TRAILER, episodeHasVideo} from '#/data/content/media'
import type {Episode} from '#/data/content/records'

export type EpisodeBadge = 'explicit' | 'video' | 'atmos' | 'bonus' | 'trailer'

type Situation = {
  episode: Partial<Episode>
  isVideoEnabled: boolean
  isPlusUser: boolean
  /** Whether the device supports Dolby Atmos. */
  isAtmosCompatible: boolean
}

export const hasAtmosContent = (episode: Partial<Episode>) => Boolean(episode.mediaFeatureKeywords?.includes('atmos'))

/** The badges of an episode row, in display order. */
export function shownBadges({episode, isVideoEnabled, isPlusUser, isAtmosCompatible}: Situation): EpisodeBadge[] {
  const applies: Record<EpisodeBadge, boolean> = {
    explicit: episode.explicit === true,
    video: isVideoEnabled && episodeHasVideo({episode}),
    atmos: hasAtmosContent(episode) && isPlusUser && isAtmosCompatible,
    bonus: episode.episodeType === EPISODE_TYPE_BONUS,
    trailer: episode.episodeType === EPISODE_TYPE_TRAILER,
  }
  return (Object.keys(applies) as EpisodeBadge[]).filter(badge => applies[badge])
}
