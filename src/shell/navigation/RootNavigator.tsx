import {type ComponentType, lazy, Suspense, useEffect} from 'react'
import {SCREEN_APP, SCREEN_AUTH} from '#/core/names/routes'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {AndroidAutoModule} from '#/platform/androidAuto/androidAuto'
import {phone} from '#/platform/phone/phone'
import {NativeStack} from './NativeStack'

// Each tree is a file of its own in a browser, fetched while the start-up still decides which one is needed.
const loadSignedInTree = () => import('./HomeNavigator')
const loadSignedOutTree = () => import('./AuthNavigator')
export const prepareTree = (signedIn: boolean) => (signedIn ? loadSignedInTree() : loadSignedOutTree())

const HomeNavigator = lazy(async () => ({default: (await loadSignedInTree()).HomeNavigator as ComponentType}))
const AuthNavigator = lazy(async () => ({default: (await loadSignedOutTree()).AuthNavigator as ComponentType}))

const PlayerScreen = lazy(async () => ({default: (await import('#/player_screens/sheet/PlayerScreen')).PlayerScreen}))
const ToastNotifications = lazy(async () => ({default: (await import('#/design/toasts/ToastNotifications')).ToastNotifications}))
const ModalManager = lazy(async () => ({default: (await import('#/shell/modals/ModalManager')).ModalManager}))

/** The navigation and what lies over it, as siblings: each view of a browser stacks its own children only. */
export function AppWithToastNotifications() {
  useEffect(() => {
    if (phone.os === 'android') AndroidAutoModule.turnOffShowWhenLocked()
  }, [])

  return (
    <>
      <AppWithAuth />
      <Suspense fallback={null}>
        <PlayerScreen />
        <ToastNotifications />
        <ModalManager />
      </Suspense>
    </>
  )
}

const screenOptions = {
  headerShown: false,
  contentStyle: {backgroundColor: 'transparent'},
  gestureEnabled: false,
} as const

function AppWithAuth() {
  const isSignedIn = useAppSelector(state => state.startup.showAuthenticatedNavigationStack)
  useEffect(() => phone.hideBootSplash(), [])

  return isSignedIn ? (
    <NativeStack.Navigator
      initialRouteName={SCREEN_APP}
      screenOptions={{...screenOptions, navigationBarColor: colors.SecondaryBackground}}
      screenLayout={({children}) => <Suspense fallback={null}>{children}</Suspense>}
    >
      <NativeStack.Screen name={SCREEN_APP} component={HomeNavigator} />
    </NativeStack.Navigator>
  ) : (
    <NativeStack.Navigator
      initialRouteName={SCREEN_AUTH}
      screenOptions={{...screenOptions, navigationBarColor: colors.PrimaryBackground}}
      screenLayout={({children}) => <Suspense fallback={null}>{children}</Suspense>}
    >
      <NativeStack.Screen name={SCREEN_AUTH} component={AuthNavigator} />
    </NativeStack.Navigator>
  )
}
