import type {AsyncAction} from '#/data/store/rootReducer'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import type {CarItem} from './items'

/** Plays an episode from a car's list, and after it what follows there. */
export const playItem = ({id, isFromDownloads, curatedMixId}: Pick<CarItem, 'id' | 'isFromDownloads' | 'curatedMixId'>): AsyncAction =>
  navigateToPlayerWithEpisodeId({episodeID: id, isFromDownloads, isCuratedMix: Boolean(curatedMixId), curatedMixId})
