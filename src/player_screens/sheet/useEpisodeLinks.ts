import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {PLAYLIST_TYPE} from '#/data/store/slices/playlist'
import {goToEpisode, goToShow} from '#/navigation/goTo'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

/** The ways from the player to the pages of its episode and show. */
export function useEpisodeLinks() {
  const dispatch = useAppDispatch()
  const navigation = useBrimolaNavigation()
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode) ?? undefined
  const curatedMixID = useAppSelector(({playlist}) => (playlist.playlistType === PLAYLIST_TYPE.CURATEDMIX ? playlist.curatedMixId : null)) ?? undefined
  const includeQueryID = Boolean(episode?.includeQueryID)
  // The navigation lowers a player that has come to rest; a quick press finds it on its way up.
  const lower = () => dispatch(setPlayerVisibility(false))
  return {
    openShow(seasonID?: string) {
      lower()
      goToShow({navigation, seriesID: episode?.seriesID ?? episode?.series?.id, seasonID, curatedMixID, includeQueryID})
    },
    openEpisode() {
      lower()
      goToEpisode({navigation, episodeID: episode?.id, episode, includeQueryID})
    },
  }
}
