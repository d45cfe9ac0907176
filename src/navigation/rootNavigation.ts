import {createNavigationContainerRef, StackActions} from '@react-navigation/native'
import {SCREEN_APP, SCREEN_AUTH, SCREEN_AUTH_LANDING, type ScreenParams} from '#/data/screens'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AsyncAction} from '#/data/store/rootReducer'

/** For code outside the screens. */
export const rootNavigation = createNavigationContainerRef<ScreenParams>()

/** Handles the back button if no modal or player has handled it. */
export function goBackInNavigation(): boolean {
  if (!rootNavigation.isReady() || !rootNavigation.canGoBack()) return false
  rootNavigation.goBack()
  return true
}

/** Returns every tab to its first screen. */
export function resetTabs() {
  const tabs = rootNavigation.getRootState()?.routes.find(({name}) => name === SCREEN_APP)?.state
  for (const {state: stack} of tabs?.routes ?? [])
    if (stack?.key && stack.routes.length > 1) rootNavigation.dispatch({...StackActions.popToTop(), target: stack.key})
}

/** Switches to the signed-out screens if necessary. */
export const showLanding =
  (params?: ScreenParams[typeof SCREEN_AUTH_LANDING]): AsyncAction<void> =>
  dispatch => {
    dispatch(setShowAuthenticatedNavigationStack(false))
    openSignedOut({screen: SCREEN_AUTH_LANDING, params})
  }

/** Waits until the signed-out screens are mounted. */
export const openSignedOut = (params: ScreenParams[typeof SCREEN_AUTH]) => whenSignedOutMounted(() => rootNavigation.navigate(SCREEN_AUTH, params))

function whenSignedOutMounted(callback: () => void) {
  const isMounted = () => rootNavigation.isReady() && rootNavigation.getRootState()?.routeNames.includes(SCREEN_AUTH)
  if (isMounted()) return callback()
  const unsubscribe = rootNavigation.addListener('state', () => {
    if (!isMounted()) return
    unsubscribe()
    callback()
  })
}
