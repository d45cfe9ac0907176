import {Fragment, memo} from 'react'
import {StyleSheet, View} from 'react-native'
import type {PlayerEpisode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {getDownloadedEpisodeById} from '#/playback/downloads/fileStore'
import {PlaylistItem} from './PlaylistItem'

/** The current episode and the queue. */
export const Playlist = memo(function Playlist() {
  const episodes = useAppSelector(state => state.playlist.playlistEpisodes)
  const title = useAppSelector(state => state.playlist.playlistTitle)
  return (
    <View style={styles.section}>
      <View style={styles.card}>
        <Text textStyle="heading20" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER}>
          Now Playing
        </Text>
        <NowPlayingPlaylistItem />
        <PlaylistQueue listTitle={title && `Next from: ${title}`} items={episodes} />
      </View>
    </View>
  )
})

function NowPlayingPlaylistItem() {
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  return <PlaylistItem data={episode} showProgressBar testIdPrefix="playlist-now-playing-" />
}

function PlaylistQueue({listTitle, items}: {listTitle: string; items: PlayerEpisode[]}) {
  const isOffline = useAppSelector(state => state.netInfo.isOfflineBuffered)
  const downloadedEpisodes = useAppSelector(state => state.downloads.downloadedEpisodes)
  if (items.length === 0) return null
  return (
    <>
      {listTitle && (
        <Text textStyle="heading20" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER} decodeXmlEntities>
          {listTitle}
        </Text>
      )}
      {items.map((episode, index) => (
        <Fragment key={episode.id}>
          {index > 0 && <View style={styles.line} />}
          <PlaylistItem data={episode} dimAndDisable={isOffline && !getDownloadedEpisodeById(episode.id, downloadedEpisodes)} testIdPrefix="playlist-next" />
        </Fragment>
      ))}
    </>
  )
}

const styles = StyleSheet.create({
  section: {paddingVertical: 25, backgroundColor: colors.PrimaryBackground},
  card: {marginHorizontal: 10, paddingVertical: 12, borderRadius: 4, backgroundColor: colors.Black50},
  heading: {marginHorizontal: 12, marginVertical: 8},
  line: {height: 1, marginHorizontal: 12, backgroundColor: colors.White15},
})
