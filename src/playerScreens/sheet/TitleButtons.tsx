import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {AtmosButton} from '#/catalogue/AtmosButton'
import {isAutomation} from '#/core/env'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {getEpisodeMetadata} from '#/data/content/displayTexts'
import {useAppSelector} from '#/data/store/hooks'
import {hasVideo, isOffline} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BadgeRow} from '#/design/episode/BadgeRow'
import {Left} from '#/design/icons/app/Left'
import {Text} from '#/design/Text'
import {useEpisodeLinks} from './useEpisodeLinks'

export function SeriesTitleButton() {
  const {openShow} = useEpisodeLinks()
  const title = useAppSelector(state => state.audioPlayer.currentEpisode?.series?.title)
  const seasonID = useAppSelector(state => state.audioPlayer.currentEpisode?.seasonID) ?? undefined
  const press = () => {
    trackEvent(EVENTS.ITEM_SELECTED, {
      object_label: 'Go to Show',
      screen_name: ANALYTICS_SCREEN_NAMES.PLAYER,
      object_type: ANALYTICS_ITEM_SELECTED_VALUES.TEXT_LINK,
    })
    openShow(seasonID)
  }
  return (
    <TouchableOpacity
      style={styles.series}
      onPress={press}
      accessible={!isAutomation}
      accessibilityRole={AccessibilityRole.BUTTON}
      testID="player-series-container"
    >
      {title ? (
        <Text textStyle="body16" style={styles.seriesTitle} numberOfLines={1} decodeXmlEntities testID="player-series-title">
          {title}
        </Text>
      ) : (
        <View style={styles.seriesTitle} />
      )}
      <View style={styles.chevron}>
        <Left />
      </View>
      <Text textStyle="body12" testID="player-series-go-to-show">
        Go to Show
      </Text>
    </TouchableOpacity>
  )
}

export function EpisodeTitleButton() {
  const {openEpisode} = useEpisodeLinks()
  const isPlusUser = useIsEntitled()
  const episode = useAppSelector(state => state.audioPlayer.currentEpisode)
  const isVideo = useAppSelector(state => hasVideo(state, state.audioPlayer.currentEpisode))
  const showsAtmos = useAppSelector(
    state => state.audioPlayer.isAtmosTrack && state.audioPlayer.spatialAudioEnabled && !isOffline(state) && !state.chromecast.connected,
  )
  return (
    <View>
      <TouchableOpacity
        style={styles.episode}
        onPress={openEpisode}
        accessible={!isAutomation}
        accessibilityRole={AccessibilityRole.BUTTON}
        testID="episode-details-parent"
      >
        <Text textStyle="player20" numberOfLines={2} decodeXmlEntities testID="player-episode-title">
          {episode?.title ?? ''}
        </Text>
        <View style={[styles.facts, showsAtmos && styles.besideAtmos]}>
          <Text textStyle="bodyMuted16" testID="season-episode">
            {getEpisodeMetadata({episode, isPlusUser})}
          </Text>
          <BadgeRow explicit={Boolean(episode?.explicit)} video={isVideo} style={styles.badges} />
        </View>
      </TouchableOpacity>
      {/* Outside the button above, because screen readers cannot reach nested buttons. */}
      {showsAtmos && (
        <View style={styles.atmos}>
          <AtmosButton />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  series: {minHeight: 44, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 22},
  seriesTitle: {flex: 1, marginRight: 12},
  chevron: {width: 12, height: 12, marginRight: 4},
  episode: {minHeight: 44, paddingHorizontal: 22},
  facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8},
  badges: {marginTop: 0, gap: 4},
  besideAtmos: {paddingRight: 100},
  atmos: {position: 'absolute', right: 22, bottom: 3},
})
