import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, TouchableOpacity, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {FIRST_TIME_DOWNLOAD_MODAL_KEY} from '#/core/names/modalKeys'
import {decode} from '#/core/text'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {Episode} from '#/data/content/records'
import {removeModal, setModal} from '#/data/modal/modal'
import {useAppDispatch} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Exit} from '#/design/icons/app/Exit'
import {Download} from '#/design/icons/player/Download'
import {Downloaded} from '#/design/icons/player/Downloaded'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {FirstTimeVideoDownloadModal} from './FirstTimeVideoDownloadModal'
import {isFirstVideoDownload} from './firstVideoDownload'
import {ProgressRings} from './ProgressRings'
import {useEpisodeDownload} from './useEpisodeDownload'

type ButtonProps = {
  episode: Episode
  /** `width` and `height` set the size of the icon. */
  style?: StyleProp<ViewStyle>
  labelStyle?: StyleProp<TextStyle>
  withLabel?: boolean
  /** Details of the show for analytics. */
  seriesAnalytics?: {series_title?: string | null; show_types?: unknown}
  enableTracking?: boolean
  accessibilityLabel?: string
  noAccessibilityHint?: boolean
  accessibilityLabelDownloaded?: string
  accessibilityLabelCancelDownload?: string
}

type DownloadEpisodeButtonProps = Omit<ButtonProps, 'episode'> & {episode?: Episode | null}

/** Starts a download, shows its progress and cancels it. */
export const DownloadEpisodeButton = ({episode, ...button}: DownloadEpisodeButtonProps) =>
  // Remount for each episode: a pending cancellation belongs to a single one.
  episode?.id ? <EpisodeButton key={episode.id} episode={episode} {...button} /> : null

function EpisodeButton({
  episode,
  style,
  labelStyle,
  withLabel = false,
  seriesAnalytics = {},
  enableTracking = false,
  accessibilityLabel = 'Download',
  noAccessibilityHint = false,
  accessibilityLabelDownloaded = 'Downloaded',
  accessibilityLabelCancelDownload = 'Cancel Download',
}: ButtonProps) {
  const dispatch = useAppDispatch()
  const {isDownloaded, isInProgress, percent, start, cancel, undoCancel} = useEpisodeDownload(episode.id)
  const {width = 24, height = 24, ...buttonStyle} = StyleSheet.flatten(style) ?? {}
  const size = Number(width)

  const press = async () => {
    if (enableTracking) {
      const {series_title, show_types} = seriesAnalytics
      trackEvent(EVENTS.ITEM_SELECTED, {
        episode_title: episode.title,
        object_type: ANALYTICS_ITEM_SELECTED_VALUES.ICON,
        screen_name: ANALYTICS_SCREEN_NAMES.SERIES,
        series_title,
        show_types,
        object_label: 'Download',
      })
    }
    if (undoCancel()) return
    if (await dispatch(isFirstVideoDownload(episode))) askForAudioOnly()
    else start()
  }

  const askForAudioOnly = () => {
    const onComplete = () => {
      dispatch(removeModal(FIRST_TIME_DOWNLOAD_MODAL_KEY))
      void press()
    }
    dispatch(setModal(FIRST_TIME_DOWNLOAD_MODAL_KEY, {renderChild: () => <FirstTimeVideoDownloadModal onComplete={onComplete} />}))
  }

  const renderIcon = (icon: ReactNode, label: string) => (
    <>
      <View style={[styles.icon, {width, height}]}>{icon}</View>
      {withLabel && (
        <Text style={labelStyle} numberOfLines={1}>
          {label}
        </Text>
      )}
    </>
  )

  if (isDownloaded)
    return (
      <View
        style={[styles.button, buttonStyle]}
        accessible
        accessibilityRole={AccessibilityRole.IMAGE}
        accessibilityLabel={accessibilityLabelDownloaded}
        testID="Downloaded"
      >
        {renderIcon(<Downloaded />, 'Downloaded')}
      </View>
    )

  const pressable = {style: [styles.button, buttonStyle], hitSlop: HIT_SLOP, accessible: true, accessibilityRole: AccessibilityRole.BUTTON}
  if (isInProgress)
    return (
      <TouchableOpacity
        {...pressable}
        onPress={cancel}
        accessibilityLabel={accessibilityLabelCancelDownload}
        accessibilityValue={percent > 0 ? {text: `${Math.round(percent)} %`} : undefined}
        testID="cancel-download"
      >
        {renderIcon(
          <>
            <View style={styles.behind}>
              {percent > 0 ? <ProgressRings percent={percent} size={size} /> : <Image local source={loadingRing} style={{width: size, height: size}} />}
            </View>
            <Exit width={Math.floor(size / 2)} height={Math.floor(size / 2)} />
          </>,
          'Downloading',
        )}
      </TouchableOpacity>
    )

  return (
    <TouchableOpacity
      {...pressable}
      onPress={() => void press()}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={noAccessibilityHint ? '' : `Download ${decode(episode.title)}`}
      testID="download"
    >
      {renderIcon(<Download />, 'Download')}
    </TouchableOpacity>
  )
}

const HIT_SLOP = {top: 10, right: 10, bottom: 10, left: 10}

const styles = StyleSheet.create({
  button: {alignItems: 'center'},
  icon: {alignItems: 'center', justifyContent: 'center'},
  behind: {position: 'absolute', top: 0, left: 0},
})
