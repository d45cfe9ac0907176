import {View} from 'react-native'
import {useAppSelector} from '#/data/store/hooks'
import {BOTTOMNAV_AND_MINIPLAYER_HEIGHT, BOTTOMNAV_HEIGHT} from '#/navigation/layoutHeights'

/** Room at the end of a long list, so that its last row scrolls clear of the tab bar and the mini player. */
export function OffsetFooter() {
  const hasMiniPlayer = useAppSelector(state => Boolean(state.audioPlayer.currentEpisode?.id))
  return <View style={{height: hasMiniPlayer ? BOTTOMNAV_AND_MINIPLAYER_HEIGHT : BOTTOMNAV_HEIGHT}} />
}
