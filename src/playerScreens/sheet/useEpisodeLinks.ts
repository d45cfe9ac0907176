import {useAppSelector} from '#/data/store/hooks'
import {PLAYLIST_TYPE} from '#/data/store/slices/playlist'
import {goToEpisode, goToShow} from '#/navigation/goTo'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'

/** Navigation from the player to its episode and show pages. */
export function useEpisodeLinks() {
  const navigation = useBrimolaNavigation()
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode) ?? undefined
  const curatedMixID = useAppSelector(({playlist}) => (playlist.playlistType === PLAYLIST_TYPE.CURATEDMIX ? playlist.curatedMixId : null)) ?? undefined
  const includeQueryID = Boolean(episode?.includeQueryID)
  return {
    openShow: (seasonID?: string) => goToShow({navigation, seriesID: episode?.seriesID ?? episode?.series?.id, seasonID, curatedMixID, includeQueryID}),
    openEpisode: () => goToEpisode({navigation, episodeID: episode?.id, episode, includeQueryID}),
  }
}
