import {EVENTS} from '#/data/analytics/events'
import {getShowTypes} from '#/data/analytics/playerAttributes'
import {trackEvent} from '#/data/analytics/track'
import {ITEM_TYPES, SHELF_SOURCE_TYPES} from '#/data/content/media'
import type {Episode} from '#/data/content/records'
import {useAppDispatch} from '#/data/store/hooks'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'

/** The position of a card. Indexes start at 0. */
export type CardPlace = {rowIndex: number; columnIndex: number; shelfName: string}

/** Returns the press handler for a card in a personal row, such as "Continue Listening". */
export function useOpenEpisode(episode: Episode, shelfType: string, {rowIndex, columnIndex, shelfName}: CardPlace) {
  const dispatch = useAppDispatch()

  return (playlist?: {isCuratedMix: boolean; curatedMixId?: string}): Promise<void> => {
    trackEvent(EVENTS.HOME_ITEM_SELECTED, {
      selection_type: ITEM_TYPES.EPISODE,
      shelf_source: SHELF_SOURCE_TYPES.DYNAMIC,
      shelf_type: shelfType,
      shelf_name: shelfName,
      shelf_selection: rowIndex + 1,
      position_on_shelf_selection: columnIndex + 1,
      show_name: episode.series?.title,
      season_name: episode.season?.title,
      episode_name: episode.title,
      show_types: getShowTypes(episode.series?.genres),
    })
    return dispatch(navigateToPlayerWithEpisodeId({episodeID: episode.id, ...playlist}))
  }
}
