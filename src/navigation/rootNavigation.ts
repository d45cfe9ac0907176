import {createNavigationContainerRef, StackActions} from '@react-navigation/native'
import {SCREEN_APP, SCREEN_AUTH, SCREEN_AUTH_LANDING, type ScreenParams} from '#/data/screens'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AsyncAction} from '#/data/store/rootReducer'

/** The navigation container, for what stands outside every screen. */
export const rootNavigation = createNavigationContainerRef<ScreenParams>()

/** For the phone's back key, once nobody above the navigation wants it. */
export function goBackInNavigation(): boolean {
  if (!rootNavigation.isReady() || !rootNavigation.canGoBack()) return false
  rootNavigation.goBack()
  return true
}

/** Takes every tab back to its first page. */
export function resetTabs() {
  const tabs = rootNavigation.getRootState()?.routes.find(({name}) => name === SCREEN_APP)?.state
  for (const {state: stack} of tabs?.routes ?? [])
    if (stack?.key && stack.routes.length > 1) rootNavigation.dispatch({...StackActions.popToTop(), target: stack.key})
}

/** Opens the signed-out tree, whichever tree is shown. */
export const showLanding =
  (params?: ScreenParams[typeof SCREEN_AUTH_LANDING]): AsyncAction<void> =>
  dispatch => {
    dispatch(setShowAuthenticatedNavigationStack(false))
    openSignedOut({screen: SCREEN_AUTH_LANDING, params})
  }

/** As soon as the signed-out tree stands. */
export const openSignedOut = (params: ScreenParams[typeof SCREEN_AUTH]) => whenSignedOutTreeStands(() => rootNavigation.navigate(SCREEN_AUTH, params))

function whenSignedOutTreeStands(run: () => void) {
  const stands = () => rootNavigation.isReady() && rootNavigation.getRootState()?.routeNames.includes(SCREEN_AUTH)
  if (stands()) return run()
  const stop = rootNavigation.addListener('state', () => {
    if (!stands()) return
    stop()
    run()
  })
}
