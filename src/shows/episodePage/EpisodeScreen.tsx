import {useContext, useEffect, useRef} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import alertImage from '#/assets/images/Alert-2x.png'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {EVENTS, SCREEN_VIEWED_EPISODE_DETAILS} from '#/data/analytics/events'
import {getShowTypes} from '#/data/analytics/playerAttributes'
import {trackEvent, trackShareButton} from '#/data/analytics/track'
import {formatDescription} from '#/data/content/displayTexts'
import type {Episode} from '#/data/content/records'
import {type EpisodeRouteParams, SCREEN_EPISODE, type ScreenProps} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isCurrentEpisode} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {Share} from '#/design/icons/player/Share'
import {HTML} from '#/design/primitives/HTML'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {DownloadEpisodeButton} from '#/playback/downloads/DownloadEpisodeButton'
import {catchUpWithOtherDevices} from '#/playback/player/progress/position'
import {MainBackgroundGradient} from '../gradients'
import {LateSpinner} from '../LateSpinner'
import {EpisodePlayer} from './EpisodePlayer'
import {TopSection} from './TopSection'
import {useShownEpisode} from './useShownEpisode'

/** The details page of an episode, which the route names. */
export function EpisodeScreen({route}: ScreenProps<typeof SCREEN_EPISODE>) {
  useCurrentScreen(SCREEN_EPISODE)
  const params = route.params ?? {}
  // The key remounts the page for another episode, so that it starts at the top.
  return <EpisodePage key={params.episodeID ?? params.episode?.id} {...params} />
}

function EpisodePage(params: EpisodeRouteParams) {
  const {episode, isWaiting, retry} = useShownEpisode(params)
  useScreenViewed(episode)
  useSyncedPlayer(episode?.id)
  return (
    <View style={styles.page} testID="episode-page-view">
      <MainBackgroundGradient />
      <ScrollView contentContainerStyle={[styles.content, episode && styles.loaded]}>
        {/* Above the artwork and scrolls with it. Rendered first, for the focus order of screen readers and keyboards. */}
        <Header episode={episode} />
        {episode ? (
          <>
            <TopSection episode={episode} />
            <PlayerArea episode={episode} isCuratedMix={params.isCuratedMix} curatedMixId={params.curatedMixId} />
            <Description episode={episode} />
          </>
        ) : (
          <View style={styles.placeholder}>{isWaiting ? <LateSpinner /> : <Failed retry={retry} />}</View>
        )}
        <OffsetFooter />
      </ScrollView>
      <BottomTabBlurUnderlay />
    </View>
  )
}

/** Tracks the view once for each page, not again when the episode is updated. */
function useScreenViewed(episode?: Episode | null) {
  const isSent = useRef(false)
  useEffect(() => {
    if (!episode || isSent.current) return
    isSent.current = true
    trackEvent(EVENTS.SCREEN_VIEWED, {
      screen_name: SCREEN_VIEWED_EPISODE_DETAILS,
      series_title: episode.series?.title,
      episode_title: episode.title,
      show_types: getShowTypes(episode.series?.genres),
      series_id: episode.seriesID,
      episode_id: episode.id,
    })
  }, [episode])
}

/** If this episode is in the player, syncs its position with other devices. */
function useSyncedPlayer(episodeID?: string) {
  const dispatch = useAppDispatch()
  const isLoaded = useAppSelector(state => isCurrentEpisode(state, episodeID))
  useEffect(() => {
    if (isLoaded) void dispatch(catchUpWithOtherDevices())
  }, [dispatch, isLoaded])
}

function Header({episode}: {episode?: Episode | null}) {
  const {goBack, isFocused} = useBrimolaNavigation()
  const {shareDeeplink} = useContext(DeeplinkContext)
  const shareEpisode = () => {
    trackShareButton({episode_id: episode?.id, episode_title: episode?.title, screen_name: SCREEN_VIEWED_EPISODE_DETAILS})
    void shareDeeplink({episode}, isFocused)
  }
  const share = {IconComponent: Share, onPress: shareEpisode, accessibilityLabel: 'Share'}
  return (
    <View style={styles.header}>
      <HeaderIcons
        leftIcons={[backButton(goBack, 'episode-go-back')]}
        rightIcons={episode ? [{renderedIcon: <DownloadEpisodeButton episode={episode} style={styles.download} />}, share] : []}
        rightIconContainerStyle={styles.rightIcons}
      />
    </View>
  )
}

type PlayerAreaProps = {episode: Episode; isCuratedMix?: boolean; curatedMixId?: string | null}

function PlayerArea({episode, ...origin}: PlayerAreaProps) {
  const {cards, height} = useBrazeContentCardRow({screen: CONTENT_CARD_PLACEMENT.EPISODE_DETAILS, showId: episode.seriesID, episodeId: episode.id})
  return (
    <View>
      <GradientTopDown colorTop={colors.Holly} colorBottom={colors.PrimaryBackground} style={StyleSheet.absoluteFill} />
      <BrazeContentCardsCarousel contentCards={cards} height={height} order={1} />
      <EpisodePlayer episode={episode} {...origin} />
    </View>
  )
}

function Description({episode: {description, descriptionPlus}}: {episode: Episode}) {
  const isEntitled = useIsEntitled()
  return (
    <View style={styles.description} testID="episode-details">
      <HTML html={formatDescription(description, descriptionPlus, isEntitled)} textStyle="body16" />
    </View>
  )
}

function Failed({retry}: {retry?: () => Promise<void>}) {
  const email = useAppSelector(state => state.config.support_email)
  return (
    <NoScreenData title="Whoops!" message={"Sorry, we're unable to load this screen right now.\n"} imgSource={alertImage} local email={email} onRetry={retry} />
  )
}

const styles = StyleSheet.create({
  page: {flex: 1},
  content: {flexGrow: 1},
  loaded: {backgroundColor: colors.PrimaryBackground},
  header: {pointerEvents: 'box-none', position: 'absolute', top: 0, left: 0, right: 0, zIndex: 1},
  rightIcons: {flex: 0.667},
  download: {width: 24, height: 24, marginHorizontal: 8},
  description: {padding: 20},
  placeholder: {flexGrow: 1, justifyContent: 'center'},
})
