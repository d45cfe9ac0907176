import {useAppSelector} from '#/data/store/hooks'
import {BOTTOMNAV_AND_MINIPLAYER_HEIGHT, BOTTOMNAV_HEIGHT} from '#/navigation/layoutHeights'

/** The height that the tab bar and the mini player cover. */
export const useFooterHeight = (): number =>
  useAppSelector(state => (state.audioPlayer.currentEpisode?.id ? BOTTOMNAV_AND_MINIPLAYER_HEIGHT : BOTTOMNAV_HEIGHT))
