import type {AsyncAction} from '#/data/store/rootReducer'
import {playEpisode} from '#/playback/player/entry'
import type {CarItem} from './items'

/** Plays an episode from a car's list, and after it what follows there. The phone may be in a passenger's hand, or show a film to the driver: its screen stays as it is. */
export const playItem = ({id, isFromDownloads, curatedMixId}: Pick<CarItem, 'id' | 'isFromDownloads' | 'curatedMixId'>): AsyncAction =>
  playEpisode({episodeID: id, isFromDownloads, isCuratedMix: Boolean(curatedMixId), curatedMixId})
