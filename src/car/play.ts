import type {AppThunk} from '#/data/store/rootReducer'
import {playEpisode} from '#/playback/player/entry'
import type {CarItem} from './items'

/** Plays an episode from a car's list, followed by the rest of that list. The phone's screen stays as it is: a passenger may be using it, and the driver must not see a video. */
export const playItem = ({id, isFromDownloads, curatedMixId}: Pick<CarItem, 'id' | 'isFromDownloads' | 'curatedMixId'>): AppThunk<Promise<void>> =>
  playEpisode({episodeID: id, isFromDownloads, isCuratedMix: Boolean(curatedMixId), curatedMixId})
