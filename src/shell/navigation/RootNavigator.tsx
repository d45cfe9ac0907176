import {type ReactElement, type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useIsFirstScreenRendered} from '#/core/hooks/firstScreen'
import {SCREEN_ALEXA, SCREEN_APP, SCREEN_AUTH, SCREEN_HERO_VIDEO_PLAYER, SCREEN_SETTINGS} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {selectIsModalOpen} from '#/data/store/slices/modal'
import {useInert} from '#/design/accessibility/useInert'
import {ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {SecondPressShield} from '#/design/SecondPressShield'
import {colors} from '#/design/tokens/colors'
import {AndroidAutoModule} from '#/platform/androidAuto/androidAuto'
import {phone} from '#/platform/phone/phone'
import {AuthDeeplinkManager} from '../links/AuthDeeplinkManager'
import {loadedScreen, loadedView} from './loadedView'
import {NativeStack} from './NativeStack'

const HomeNavigator = loadedScreen(async () => (await import('./HomeNavigator')).HomeNavigator)
const AuthNavigator = loadedScreen(async () => (await import('./AuthNavigator')).AuthNavigator)
const AlexaNavigator = loadedScreen(async () => (await import('./later')).AlexaNavigator)
const SettingsNavigator = loadedScreen(async () => (await import('./later')).SettingsNavigator)
/** Preloads the screens that will probably be shown, while startup still checks the session. */
export const prepareTree = (isSignedIn: boolean) => (isSignedIn ? HomeNavigator : AuthNavigator).prepare()

const PlayerScreen = loadedView(async () => (await import('./later')).PlayerScreen)
const ToastNotifications = loadedView(async () => (await import('./later')).ToastNotifications)
const ModalManager = loadedView(async () => (await import('./later')).ModalManager)

const CastManager = loadedView(async () => (await import('./later')).CastManager)
const AndroidAuto = loadedView(async () => (await import('./later')).AndroidAuto)
const AndroidAutoTree = loadedView(async () => (await import('./later')).AndroidAutoTree)
const HeroVideoPlayer = loadedScreen(async () => (await import('./later')).HeroVideoPlayer)

/** The navigation and everything above it. They must be siblings: in a browser, `zIndex` only works among children of the same view. */
export function AppWithToastNotifications() {
  useEffect(() => {
    if (phone.os === 'android') AndroidAutoModule.turnOffShowWhenLocked()
  }, [])

  const isFirstScreenRendered = useIsFirstScreenRendered()

  return (
    <>
      <AppWithAuth />
      <AuthDeeplinkManager />
      {isFirstScreenRendered && (
        <>
          <PlayerScreen />
          <ToastNotifications />
          <ModalManager />
          <CastManager />
          {phone.os === 'android' && (
            <AndroidAuto>
              <AndroidAutoTree />
            </AndroidAuto>
          )}
        </>
      )}
    </>
  )
}

const screenOptions = {contentStyle: {backgroundColor: 'transparent'}, gestureEnabled: false} as const

/** Signed-in and signed-out screens have separate navigators, so that a sign-in or sign-out unmounts all screens of the previous state. */
function AppWithAuth() {
  const isSignedIn = useAppSelector(state => state.startup.showAuthenticatedNavigationStack)
  useEffect(() => phone.hideBootSplash(), [])
  return <Covered>{isSignedIn ? <SignedInStack /> : <SignedOutStack />}</Covered>
}

/** Hides the navigation from screen readers and keyboards while the player or a modal covers it. On iOS, `accessibilityViewIsModal` does that. */
function Covered({children}: {children: ReactNode}) {
  const isCovered = useAppSelector(state => state.audioPlayer.playerVisible || selectIsModalOpen(state))
  const covered = useInert(isCovered)
  const androidProps = importance(isCovered ? ImportantForAccessibility.NO_HIDE_DESCENDANTS : ImportantForAccessibility.YES)
  return (
    <View ref={covered} style={styles.fill} {...(phone.os === 'android' && androidProps)}>
      {children}
      <SecondPressShield />
    </View>
  )
}

/** Replaces the stack's error boundary: if a whole navigator fails to render, the error must reach the root `ErrorBoundary`. */
const withoutBoundary = ({children}: {children: ReactElement}) => children

/** On iOS, a native stack overrides React Native's `StatusBar`. */
function useStatusBarOptions() {
  const statusBarHidden = useAppSelector(state => state.audioPlayer.presentationMode === 'fullscreen')
  return phone.os === 'ios' ? ({statusBarStyle: 'light', statusBarHidden} as const) : undefined
}

const SignedInStack = () => (
  <NativeStack.Navigator
    initialRouteName={SCREEN_APP}
    screenOptions={{...screenOptions, ...useStatusBarOptions(), navigationBarColor: colors.SecondaryBackground}}
  >
    <NativeStack.Screen name={SCREEN_APP} component={HomeNavigator} layout={withoutBoundary} />
    <NativeStack.Group screenOptions={{animation: 'slide_from_bottom'}}>
      <NativeStack.Screen name={SCREEN_SETTINGS} component={SettingsNavigator} />
      <NativeStack.Screen name={SCREEN_ALEXA} component={AlexaNavigator} />
      <NativeStack.Screen name={SCREEN_HERO_VIDEO_PLAYER} component={HeroVideoPlayer} />
    </NativeStack.Group>
  </NativeStack.Navigator>
)

const SignedOutStack = () => (
  <NativeStack.Navigator
    initialRouteName={SCREEN_AUTH}
    screenOptions={{...screenOptions, ...useStatusBarOptions(), navigationBarColor: colors.PrimaryBackground}}
  >
    <NativeStack.Screen name={SCREEN_AUTH} component={AuthNavigator} layout={withoutBoundary} />
  </NativeStack.Navigator>
)

const styles = StyleSheet.create({fill: {width: '100%', height: '100%'}})
