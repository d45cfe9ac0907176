import {memo, useContext} from 'react'
import {Pressable, StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {decode} from '#/core/text'
import {formatDuration, getBadgeText, getDurationDisplay, getEpisodeMetadata} from '#/data/content/displayTexts'
import {isMp4Url} from '#/data/content/media'
import type {DownloadedEpisodeItem} from '#/data/content/records'
import {SCREEN_EPISODE} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isCurrentEpisode} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Badge} from '#/design/episode/Badge'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {Downloaded} from '#/design/icons/player/Downloaded'
import {VideoBadgeMini} from '#/design/icons/player/VideoBadgeMini'
import {Image} from '#/design/primitives/Image'
import {TouchableText} from '#/design/primitives/TouchableText'
import {Text} from '#/design/Text'
import {ToastContext} from '#/design/toasts/contexts'
import {colors} from '#/design/tokens/colors'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {ASSET_TYPE} from '#/playback/downloads/engine'
import {bringBackDownload, removeDownload} from '#/playback/downloads/removal'
import {navigateToPlayerWithDownloadedEpisode} from '#/playback/player/entry'
import {InstantSwipeable, type Swiped} from './InstantSwipeable'

type EpisodeRowItemProps = {item: DownloadedEpisodeItem; swiped: Swiped}

/** A download row. Press to play; swipe left to delete. */
export const EpisodeRowItem = memo(function EpisodeRowItem({item, swiped}: EpisodeRowItemProps) {
  const {episode} = item.episodeData
  if (!episode) return null
  return (
    <InstantSwipeable
      swiped={swiped}
      renderAction={({open, close}) => <EpisodeRowHiddenItem episodeId={episode.id} title={decode(episode.title)} onFocus={open} onDelete={close} />}
    >
      <Row item={item} />
    </InstantSwipeable>
  )
})

function Row({item}: {item: DownloadedEpisodeItem}) {
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const isPlusUser = useIsEntitled()
  const {episodeData, downloadInfo, seriesSmallImagePath, seriesImagePath} = item
  const {episode} = episodeData
  const isLoaded = useAppSelector(state => isCurrentEpisode(state, episode.id))
  const isVideo = downloadInfo?.contentType === ASSET_TYPE.SEGMENTED_ASSET_IDENTIFIER || isMp4Url(downloadInfo?.path)
  const artwork = seriesSmallImagePath ?? seriesImagePath
  const play = () => void dispatch(navigateToPlayerWithDownloadedEpisode({episode}))
  return (
    <TouchableOpacity
      accessible={false}
      focusable={false}
      accessibilityLabel="download-episodes"
      activeOpacity={0.7}
      onPress={play}
      style={styles.row}
      testID="downloaded-episodes"
    >
      <View style={[styles.content, isLoaded && styles.loaded]}>
        <Image source={artwork ? {uri: `file://${artwork}`} : undefined} style={styles.artwork} />
        <View style={styles.texts}>
          {/* The whole row can be pressed, but for screen readers and keyboards only this part is a button. */}
          <TouchableOpacity accessible={!isAutomation} accessibilityRole={AccessibilityRole.BUTTON} onPress={play}>
            <Text textStyle="card16" numberOfLines={1} decodeXmlEntities testID="downloaded-title">
              {episode.title}
            </Text>
            <View style={styles.facts}>
              <DotSeparatedText
                elementOne={getEpisodeMetadata({episode, isPlusUser, shortLabels: true})}
                elementOneTestID="downloaded-number"
                elementTwo={getDurationDisplay(formatDuration(episode.duration, episode.durationPlus, isPlusUser))}
                elementTwoTestID="downloaded-duration"
              />
              <Badge text={getBadgeText(episode.episodeType)} style={styles.badge} />
              {isVideo && <VideoBadgeMini />}
            </View>
          </TouchableOpacity>
          <TouchableText
            text="Details"
            textStyle={styles.link}
            containerStyle={styles.details}
            hitSlop={SLOP}
            accessibilityLabel="Details-button"
            onPress={() => navigate(SCREEN_EPISODE, {episodeID: episode.id, episode})}
          />
        </View>
        <View style={styles.mark}>
          <Downloaded width={24} height={24} checkColor={colors.Black} />
        </View>
      </View>
    </TouchableOpacity>
  )
}

type HiddenItemProps = {
  episodeId: string
  title: string
  /** Called on keyboard focus, to reveal the button. */
  onFocus: () => void
  onDelete: () => void
}

function EpisodeRowHiddenItem({episodeId, title, onFocus, onDelete}: HiddenItemProps) {
  const dispatch = useAppDispatch()
  const {showToastNotification} = useContext(ToastContext)

  const remove = () => {
    onDelete()
    dispatch(removeDownload(episodeId))
    const hideToast = showToastNotification({
      type: 'success',
      text: 'Download deleted',
      key: `${episodeId}-soft-delete`,
      button: {
        label: 'Undo',
        onPress() {
          dispatch(bringBackDownload(episodeId))
          hideToast()
        },
      },
    })
  }
  return (
    <Pressable
      onPress={remove}
      // Without this, VoiceOver on iOS would press the row above it, which plays the episode.
      onAccessibilityTap={remove}
      onFocus={onFocus}
      onBlur={onDelete}
      style={styles.remove}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel={`Remove ${title}`}
    >
      <Text textStyle="heading14" style={styles.removeText} numberOfLines={1} adjustsFontSizeToFit testID="Remove">
        Remove
      </Text>
    </Pressable>
  )
}

const SLOP = {top: 4, bottom: 10, left: 10, right: 40}

const styles = StyleSheet.create({
  row: {flex: 1, backgroundColor: colors.PrimaryBackground},
  content: {flex: 1, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, borderRadius: 4},
  loaded: {backgroundColor: colors.Black40},
  artwork: {width: 64, height: 64, borderRadius: 4},
  texts: {flex: 1, marginLeft: 10},
  facts: {flexDirection: 'row', alignItems: 'center'},
  badge: {marginLeft: 8, color: colors.BonusBadgeText},
  details: {alignSelf: 'flex-start'},
  link: {color: colors.LightBlue},
  mark: {width: 48, height: 64, alignItems: 'flex-end'},
  removeText: {color: colors.Black},
  remove: {flex: 1, alignItems: 'flex-end', justifyContent: 'center', paddingRight: 10, backgroundColor: colors.ErrorSecondary},
})
