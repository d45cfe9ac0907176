import {memo, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {getEpisodeImageOrCinemagraph} from '#/data/content/artwork'
import {useAppSelector} from '#/data/store/hooks'
import {Image} from '#/design/primitives/Image'
import {getPlayerPortraitHeight} from '#/playback/player/calculations'
import {Player} from '#/playback/player/view/Player'

/** The episode's artwork, or its video once it has started. `Player` is always mounted, as it also plays audio. */
export const PlayerDisplay = memo(function PlayerDisplay({displayVideo = false}: {displayVideo?: boolean}) {
  const presentationMode = useAppSelector(state => state.audioPlayer.presentationMode)
  const playbackStarted = useAppSelector(state => state.audioPlayer.playbackStarted)
  const isFullscreen = presentationMode === 'fullscreen'
  // In full screen the artwork would cover the controls while the next episode loads, and the user could not exit.
  const showsArtwork = !(displayVideo && playbackStarted) && !isFullscreen && presentationMode !== 'picture-in-picture'
  const height = getPlayerPortraitHeight()
  return (
    <View style={[styles.display, isFullscreen && styles.full]}>
      {showsArtwork && <Artwork height={height} />}
      <View style={[isFullscreen ? styles.full : {height}, showsArtwork && styles.hidden]}>
        <Player />
      </View>
    </View>
  )
})

function Artwork({height}: {height: number}) {
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  const isNeeded = useAppSelector(({audioPlayer}) => Boolean(audioPlayer.currentEpisode) || audioPlayer.playerVisible)
  const download = useAppSelector(({downloads}) => downloads.downloadedEpisodes.find(({episodeData}) => episodeData.episode.id === episode?.id))
  const source = useMemo(() => getEpisodeImageOrCinemagraph({episode, episodeID: episode?.id, downloadedEpisodes: download && [download]}), [episode, download])
  return <View style={[styles.artwork, {height}]}>{isNeeded && <Image eager source={source} style={{width: height, height}} testID="player-artwork" />}</View>
}

const styles = StyleSheet.create({
  display: {zIndex: PLAYER_Z_INDICIES.PLAYER},
  full: {flex: 1},
  // No pointer events: a browser would drag the image instead of the sheet.
  artwork: {alignItems: 'center', borderRadius: 4, overflow: 'hidden', pointerEvents: 'none'},
  hidden: {display: 'none', zIndex: PLAYER_Z_INDICIES.VIDEO_FRAME_HIDDEN},
})
