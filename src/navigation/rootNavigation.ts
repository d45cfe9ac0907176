import {CommonActions, createNavigationContainerRef, StackActions} from '@react-navigation/native'
import {SCREEN_APP, SCREEN_AUTH, SCREEN_AUTH_LANDING, SCREEN_SEARCH, type ScreenParams, TAB_SEARCH} from '#/data/screens'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import type {AppThunk} from '#/data/store/rootReducer'

/** For code outside the screens. */
export const rootNavigation = createNavigationContainerRef<ScreenParams>()

/** Handles the back button if no modal or player has handled it. */
export function goBackInNavigation(): boolean {
  if (!rootNavigation.isReady() || !rootNavigation.canGoBack()) return false
  rootNavigation.goBack()
  return true
}

const getTabs = () => rootNavigation.getRootState()?.routes.find(({name}) => name === SCREEN_APP)?.state?.routes ?? []

/** Returns every tab to its first screen. */
export function resetTabs() {
  for (const {state: stack} of getTabs()) {
    if (stack?.key && stack.routes.length > 1) rootNavigation.dispatch({...StackActions.popToTop(), target: stack.key})
  }
}

/** Closes the screens of the Search tab and clears the search: a new route remounts the first screen. */
export function resetSearch() {
  const stack = getTabs().find(({name}) => name === TAB_SEARCH)?.state
  if (stack?.key) rootNavigation.dispatch({...CommonActions.reset({index: 0, routes: [{name: SCREEN_SEARCH}]}), target: stack.key})
}

/** Switches to the signed-out screens if necessary. */
export const showLanding =
  (params?: ScreenParams[typeof SCREEN_AUTH_LANDING]): AppThunk =>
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
