import {type ComponentRef, memo, useEffect, useRef, useState} from 'react'
import {Animated, ScrollView, StatusBar, StyleSheet, View, type ViewStyle} from 'react-native'
import {MultiCastButton} from '#/catalogue/MultiCastButton'
import {runAfterInteractions} from '#/core/interactions'
import {OVERFLOW_MODAL_KEY} from '#/core/names/modalKeys'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS, SCREEN_VIEWED_PLAYER, SCREEN_VIEWED_PLAYER_MORE_DETAILS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {setModal} from '#/data/modal/modal'
import {SCREEN_PLAYER} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {selectIsModalOpen} from '#/data/store/slices/modal'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {useInert} from '#/design/accessibility/useInert'
import {ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {Down} from '#/design/icons/app/Down'
import {Menu} from '#/design/icons/player/Menu'
import {SecondPressShield} from '#/design/SecondPressShield'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {setCurrentScreen} from '#/navigation/currentScreen'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {phone} from '#/platform/phone/phone'
import {usePullDown} from '#/platform/scrolling/snap'
import {enterPictureInPicture} from '#/playback/player/adapter'
import {AutoRotate} from './AutoRotate'
import {OverflowModal} from './OverflowModal'
import {PlayerCards} from './PlayerCards'
import {PlayerControls} from './PlayerControls'
import {PlayerDisplay} from './PlayerDisplay'
import {Playlist} from './Playlist'
import {useBackPress} from './useBackPress'
import {useDeviceEffects} from './useDeviceEffects'
import {useDisplayVideo} from './useDisplayVideo'
import {useSlide} from './useSlide'
import {VideoSwitch} from './VideoSwitch'

/** The full-screen player. Always mounted, and slides up over everything while `playerVisible` is set. */
export function PlayerScreen() {
  const dispatch = useAppDispatch()
  const paddingBottom = useBottomInset()
  const playerVisible = useAppSelector(state => state.audioPlayer.playerVisible)
  const hasEpisode = useAppSelector(state => Boolean(state.audioPlayer.currentEpisode))
  const displayVideo = useDisplayVideo()
  const isFullscreen = useAppSelector(
    ({audioPlayer: {presentationMode}}) => presentationMode === 'fullscreen' || (presentationMode === 'picture-in-picture' && phone.os === 'android'),
  )
  const {offset, isOpen, isClosed} = useSlide(playerVisible)
  // Render the long playlist only once the player has been opened.
  const [wasOpened, setWasOpened] = useState(playerVisible)
  if (playerVisible && !wasOpened) setWasOpened(true)
  const content = useRef<ComponentRef<typeof ScrollView>>(null)
  // Scroll back to the controls once the player is closed.
  useEffect(() => {
    if (isClosed) content.current?.scrollTo({y: 0, animated: false})
  }, [isClosed])
  const pullDown = usePullDown(() => dispatch(hide()))
  useBackPress()
  const isCovered = useAppSelector(selectIsModalOpen)
  const sheet = useInert(isCovered)
  // In a browser the keyboard focus would stay in the hidden player. Blur it, so that it can return to the page.
  useEffect(() => {
    if (playerVisible || typeof document === 'undefined') return
    const [element, focused]: unknown[] = [sheet.current, document.activeElement]
    if (element instanceof HTMLElement && focused instanceof HTMLElement && element.contains(focused)) focused.blur()
  }, [playerVisible, sheet])
  useDeviceEffects()
  useScreenTracking(playerVisible)

  const isComplete = hasEpisode && !isFullscreen
  return (
    <Animated.View
      ref={sheet}
      // Screen readers ignore everything outside a modal view, so the player must not be modal while a modal covers it.
      {...importance(isCovered ? ImportantForAccessibility.NO_HIDE_DESCENDANTS : ImportantForAccessibility.YES)}
      accessibilityViewIsModal={playerVisible && !isCovered}
      style={[styles.sheet, isClosed && notFocusable, {transform: [{translateY: offset}]}]}
      testID="player-screen"
    >
      {isOpen && <FirstFocus />}
      <AutoRotate />
      {isFullscreen && <StatusBar hidden />}
      <ScrollView
        ref={content}
        {...pullDown}
        bounces={!isFullscreen}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={isFullscreen ? styles.full : {paddingBottom}}
      >
        {isComplete && <Header />}
        {isComplete && <PlayerCards />}
        <PlayerDisplay displayVideo={displayVideo} />
        {isComplete && <PlayerControls />}
        {isComplete && wasOpened && <Playlist />}
      </ScrollView>
      <SecondPressShield isOnTop={playerVisible} />
    </Animated.View>
  )
}

/** Moves the keyboard focus into the player when it opens, in browsers. */
const FirstFocus = () => <View ref={useFocusWhenShown()} tabIndex={-1} style={styles.focus} />

const hide = (): AppThunk => (dispatch, getState) => {
  const {displayVideo, isPlaying} = getState().audioPlayer
  if (phone.os === 'ios' && displayVideo && isPlaying) enterPictureInPicture()
  dispatch(setPlayerVisibility(false))
}

/** Memoized: does not re-render when the player slides or playback starts. */
const Header = memo(function Header() {
  const dispatch = useAppDispatch()
  const leftIcons = [{IconComponent: Down, accessibilityLabel: 'Hide player button', testID: 'player-hide-button', onPress: () => dispatch(hide())}]
  const rightIcons = [
    {renderedIcon: <MultiCastButton />},
    {IconComponent: Menu, accessibilityLabel: 'Show overflow', testID: 'player-show-overflow-button', onPress: () => dispatch(showOverflow())},
  ]
  return (
    <HeaderIcons
      leftIcons={leftIcons}
      rightIcons={rightIcons}
      centerComponent={<VideoSwitch />}
      rightIconContainerStyle={styles.right}
      containerStyle={styles.header}
    />
  )
})

const showOverflow = (): AppThunk => (dispatch, getState) => {
  const episode = getState().audioPlayer.currentEpisode
  dispatch(setModal(OVERFLOW_MODAL_KEY, {renderChild: () => <OverflowModal />}))
  trackEvent(EVENTS.SCREEN_VIEWED, {screen_name: SCREEN_VIEWED_PLAYER_MORE_DETAILS, episode_title: episode?.title, series_title: episode?.series?.title})
  trackEvent(EVENTS.ITEM_SELECTED, {
    object_label: 'More',
    object_type: ANALYTICS_ITEM_SELECTED_VALUES.ICON,
    screen_name: ANALYTICS_SCREEN_NAMES.PLAYER,
  })
}

/** The player is not a route, so it reports its own screen views. */
function useScreenTracking(playerVisible: boolean) {
  const dispatch = useAppDispatch()
  const id = useAppSelector(state => state.audioPlayer.currentEpisode?.id)
  const title = useAppSelector(state => state.audioPlayer.currentEpisode?.title)
  const seriesTitle = useAppSelector(state => state.audioPlayer.currentEpisode?.series?.title)

  useEffect(() => {
    if (playerVisible) return runAfterInteractions(() => void dispatch(setCurrentScreen(SCREEN_PLAYER)))
  }, [dispatch, playerVisible])
  useEffect(() => {
    if (!playerVisible || !id) return
    const properties = {screen_name: SCREEN_VIEWED_PLAYER, episode_id: id, episode_title: title, series_title: seriesTitle}
    return runAfterInteractions(() => trackEvent(EVENTS.SCREEN_VIEWED, properties))
  }, [playerVisible, id, title, seriesTitle])
}

/** Keeps the keyboard focus out of the closed player in browsers. Phones ignore this style. */
const notFocusable = {visibility: 'hidden'} as ViewStyle

const styles = StyleSheet.create({
  sheet: {
    position: 'absolute',
    top: 0,
    left: 0,
    width: '100%',
    height: '100%',
    backgroundColor: colors.PrimaryBackground,
    zIndex: PLAYER_Z_INDICIES.PLAYER,
  },
  focus: {outlineStyle: 'solid', outlineWidth: 0},
  full: {flexGrow: 1},
  header: {marginBottom: 8},
  right: {marginLeft: 'auto'},
})
