import {type ReactNode, useContext} from 'react'
import {ScrollView, StyleSheet, TouchableOpacity, View} from 'react-native'
import {DateAndLength} from '#/catalogue/DateAndLength'
import {OVERFLOW_MODAL_KEY} from '#/core/names/modalKeys'
import {SLEEP_TIMER_OFF} from '#/core/names/player'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent, trackShareButton} from '#/data/analytics/track'
import {getEpisodeImage} from '#/data/content/artwork'
import {getSeasonEpisodeNumberDisplay} from '#/data/content/displayTexts'
import {SERIES_ORDER_SERIALIZED} from '#/data/content/media'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ToolbarExit} from '#/design/icons/app/Exit'
import {EpisodePage} from '#/design/icons/player/EpisodePage'
import {Share} from '#/design/icons/player/Share'
import {ShowPage} from '#/design/icons/player/ShowPage'
import {SleepTimer} from '#/design/icons/player/SleepTimer'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {DownloadEpisodeButton} from '#/playback/downloads/DownloadEpisodeButton'
import {openSleepTimer} from './SleepTimerSheet'
import {useEpisodeLinks} from './useEpisodeLinks'

const track = (object_label: string, object_type: string) =>
  trackEvent(EVENTS.ITEM_SELECTED, {object_label, object_type, screen_name: ANALYTICS_SCREEN_NAMES.PLAYER_MORE_DETAILS})

/** The menu of the current episode. */
export function OverflowModal() {
  const dispatch = useAppDispatch()
  const page = useFocusWhenShown()
  const bottom = useBottomInset()
  const close = () => dispatch(removeModal(OVERFLOW_MODAL_KEY))
  return (
    <View ref={page} role="dialog" aria-modal aria-label="Episode options" tabIndex={-1} style={styles.page}>
      <GradientTopDown colorTop={colors.PrimaryBackground} colorBottom={colors.SecondaryBackground} style={StyleSheet.absoluteFill} />
      <HeaderIcons leftIcons={[{IconComponent: ToolbarExit, accessibilityLabel: 'Close Menu Button', testID: 'overflow-close-button', onPress: close}]} />
      <ScrollView contentContainerStyle={[styles.content, {paddingBottom: bottom + 12}]} showsVerticalScrollIndicator={false}>
        <EpisodeFacts />
        <Actions />
        <Links close={close} />
      </ScrollView>
    </View>
  )
}

function EpisodeFacts() {
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  const downloadedEpisodes = useAppSelector(state => state.downloads.downloadedEpisodes)
  const seriesTitle = episode?.series?.title
  const label = episode?.series?.order === SERIES_ORDER_SERIALIZED && getSeasonEpisodeNumberDisplay({episode})
  const image = getEpisodeImage({episode, images: episode?.images ?? [], width: 600, downloadedEpisodes})
  return (
    <View style={styles.episode}>
      <Image source={image} style={styles.artwork} />
      <Text textStyle="heading20" style={styles.centred} numberOfLines={3} decodeXmlEntities testID="overflow-episode-title">
        {episode?.title ?? ''}
      </Text>
      {seriesTitle && (
        <Text textStyle="bodyMuted14" style={styles.centred} decodeXmlEntities maxFontSizeMultiplier={1.25} testID="overflow-series-title">
          {seriesTitle}
        </Text>
      )}
      {label && (
        <Text textStyle="bodyMuted14" maxFontSizeMultiplier={1.25}>
          {label}
        </Text>
      )}
      <DateAndLength episode={episode} dateTestID="overflow-release-date" lengthTestID="overflow-time-remaining" style={styles.facts} />
    </View>
  )
}

function Actions() {
  const dispatch = useAppDispatch()
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  const isTimerOn = useAppSelector(state => state.audioPlayer.sleepTimerValue !== SLEEP_TIMER_OFF)
  const {shareDeeplink} = useContext(DeeplinkContext)
  const shareEpisode = () => {
    trackShareButton({episode_id: episode?.id, episode_title: episode?.title, screen_name: ANALYTICS_SCREEN_NAMES.PLAYER_MORE_DETAILS})
    void shareDeeplink({episode})
  }
  const chooseSleepTimer = () => {
    dispatch(openSleepTimer())
    track('Sleep Timer', ANALYTICS_ITEM_SELECTED_VALUES.ICON)
  }
  return (
    <View style={styles.actions}>
      <TouchableOpacity style={styles.action} onPress={shareEpisode} accessibilityRole={AccessibilityRole.BUTTON} testID="overflow-share-button">
        <View style={styles.actionIcon}>
          <Share />
        </View>
        <Text style={styles.actionLabel}>Share</Text>
      </TouchableOpacity>
      <View style={styles.action} testID="overflow-download-button">
        <DownloadEpisodeButton episode={episode} style={styles.actionIcon} labelStyle={styles.actionLabel} withLabel />
      </View>
      <TouchableOpacity
        style={styles.action}
        onPress={chooseSleepTimer}
        accessibilityRole={AccessibilityRole.BUTTON}
        accessibilityLabel={`Sleep timer${isTimerOn ? ', on' : ''}`}
        testID="overflow-sleep-timer-button"
      >
        <View style={styles.actionIcon}>
          <SleepTimer color={isTimerOn ? colors.Highlight : undefined} />
        </View>
        <Text style={styles.actionLabel} testID="sleep-timer-text">
          {isTimerOn ? 'On' : 'Sleep Timer'}
        </Text>
      </TouchableOpacity>
    </View>
  )
}

function Links({close}: {close: () => void}) {
  const {openEpisode, openShow} = useEpisodeLinks()
  const follow = (label: string, open: () => void) => () => {
    close()
    track(label, ANALYTICS_ITEM_SELECTED_VALUES.TEXT_LINK)
    open()
  }
  return (
    <View style={styles.links}>
      <LinkRow
        icon={<EpisodePage />}
        label="View Episode Details"
        onPress={follow('View Episode Details', openEpisode)}
        testID="overflow-episode-details-button"
      />
      <LinkRow icon={<ShowPage />} label="Go to Show" onPress={follow('Go to Show', () => openShow())} testID="overflow-go-to-show-button" />
    </View>
  )
}

const LinkRow = ({icon, label, onPress, testID}: {icon: ReactNode; label: string; onPress: () => void; testID: string}) => (
  <TouchableOpacity style={styles.link} onPress={onPress} accessibilityRole={AccessibilityRole.BUTTON} testID={testID}>
    <View style={styles.linkIcon}>{icon}</View>
    <Text textStyle="heading16" style={styles.linkLabel}>
      {label}
    </Text>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  page: {flex: 1, opacity: 0.97, zIndex: PLAYER_Z_INDICIES.MODAL, outlineStyle: 'solid', outlineWidth: 0},
  content: {flexGrow: 1},
  episode: {flexGrow: 5, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24, paddingVertical: 12},
  artwork: {width: 200, height: 200, borderRadius: 4, marginBottom: 16},
  centred: {textAlign: 'center'},
  facts: {marginTop: 8},
  actions: {flexGrow: 1, flexDirection: 'row', justifyContent: 'space-evenly', alignItems: 'center'},
  action: {width: 100, alignItems: 'center'},
  actionIcon: {width: 32, height: 32},
  actionLabel: {marginTop: 5, fontSize: 10, lineHeight: 14, color: colors.Pale},
  links: {flexGrow: 2, justifyContent: 'center', paddingHorizontal: 24},
  link: {minHeight: 48, flexDirection: 'row', alignItems: 'center'},
  linkIcon: {width: 24, height: 24, marginRight: 16},
  linkLabel: {flex: 1},
})
