import {memo, useMemo} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {decode} from '#/core/text'
import {getEpisodeImage} from '#/data/content/artwork'
import {formatDuration, getBadgeText, getDurationDisplay, getEpisodeMetadata} from '#/data/content/displayTexts'
import type {PlayerEpisode} from '#/data/content/records'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Badge} from '#/design/episode/Badge'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {filledShare} from '#/design/episode/filledShare'
import {ProgressBar} from '#/design/episode/ProgressBar'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Image} from '#/design/primitives/Image'
import {WaitingRing} from '#/design/primitives/WaitingRing'
import {Text} from '#/design/Text'
import {useWaiting} from '#/design/useWaiting'
import {playEpisode} from '#/playback/player/entry'
import {getOrigin} from '#/playback/player/queue'

type PlaylistItemProps = {
  data?: PlayerEpisode | null
  /** Shows the progress of the current episode. */
  showProgressBar?: boolean
  dimAndDisable?: boolean
  testIdPrefix?: string
}

/** Plays the episode when pressed. */
export const PlaylistItem = memo(function PlaylistItem({data, ...row}: PlaylistItemProps) {
  return data ? <Row episode={data} {...row} /> : null
})

function Row({episode, showProgressBar = false, dimAndDisable = false, testIdPrefix = ''}: Omit<PlaylistItemProps, 'data'> & {episode: PlayerEpisode}) {
  const dispatch = useAppDispatch()
  const {isWaiting, waitFor} = useWaiting()
  const isPlusUser = useIsEntitled()
  const badge = getBadgeText(episode.episodeType)
  const duration = formatDuration(episode.duration, episode.durationPlus, isPlusUser)
  return (
    <TouchableOpacity
      style={[styles.row, dimAndDisable && styles.dimmed]}
      onPress={() => void waitFor(dispatch(playFromList(episode)))}
      disabled={dimAndDisable}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel={`Play ${decode(episode.title)}`}
    >
      <View style={styles.artwork}>
        <Artwork episode={episode} />
        {showProgressBar && <Progress />}
        {isWaiting && <WaitingRing />}
      </View>
      <View style={styles.texts}>
        <Text textStyle="tab16" numberOfLines={2} decodeXmlEntities testID={`${testIdPrefix}episode-title-`}>
          {episode.title ?? ''}
        </Text>
        <View style={styles.facts}>
          <PromoBadge episode={episode} />
          {badge && <Badge text={badge} style={styles.badge} />}
          <DotSeparatedText
            elementOne={getEpisodeMetadata({episode, isPlusUser})}
            elementTwo={getDurationDisplay(duration)}
            accessibilityLabelTwo={getDurationDisplay(duration, true) ?? undefined}
            containerStyle={styles.wrapping}
          />
        </View>
      </View>
    </TouchableOpacity>
  )
}

/** Uses `playEpisode`, which does not open the player: the user may have closed it before the episode has loaded. */
const playFromList =
  ({id, includeQueryID}: PlayerEpisode): AppThunk<Promise<void>> =>
  dispatch =>
    dispatch(playEpisode({episodeID: id, includeQueryID, ...dispatch(getOrigin())}))

function Artwork({episode}: {episode: PlayerEpisode}) {
  const downloadedEpisodes = useAppSelector(state => state.downloads.downloadedEpisodes)
  const source = useMemo(() => getEpisodeImage({episode, images: episode.images, width: 3 * ARTWORK_SIDE, downloadedEpisodes}), [episode, downloadedEpisodes])
  return <Image source={source} style={StyleSheet.absoluteFill} />
}

function Progress() {
  const percent = useAppSelector(state => filledShare(state.audioPlayer.percentageCompleted))
  return <ProgressBar percent={percent} />
}

const ARTWORK_SIDE = 64

const styles = StyleSheet.create({
  row: {minHeight: 88, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 12, paddingVertical: 10},
  dimmed: {opacity: 0.3},
  artwork: {width: ARTWORK_SIDE, height: ARTWORK_SIDE, borderRadius: 4, overflow: 'hidden', justifyContent: 'flex-end'},
  texts: {flex: 1, marginLeft: 12, gap: 4},
  facts: {flexDirection: 'row', alignItems: 'center', gap: 6},
  wrapping: {flexShrink: 1, flexWrap: 'wrap'},
  badge: {paddingHorizontal: 4, paddingVertical: 2},
})
