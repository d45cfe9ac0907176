import {useEffect} from 'react'
import {useAppDispatch, useAppSelector, useSelectorRef} from '#/data/store/hooks'
import type {SCREEN_AUTH, ScreenParams} from '#/navigation/screens'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {phone} from '#/platform/phone/phone'
import {openSignedOut} from '#/shell/navigation/landing'
import {followLink} from './followLink'
import {clearDeeplink, usePendingLink} from './pendingLink'
import {receiveLinks} from './receiveLinks'
import {DEEPLINK_ROUTES} from './table'

/** Receives links for as long as the application runs, and opens those that create an account. */
export function AuthDeeplinkManager() {
  const dispatch = useAppDispatch()
  const link = usePendingLink()
  const hasUser = useSelectorRef(state => state.startup.hasCachedUser)
  useEffect(() => dispatch(receiveLinks()), [dispatch])
  useEffect(() => {
    if (link?.route !== DEEPLINK_ROUTES.AUTH) return
    if (!hasUser.current) openSignedOut(link.navProps as ScreenParams[typeof SCREEN_AUTH])
    clearDeeplink()
  }, [link, hasUser])
  return null
}

/** Follows the pending link once the signed-in screens know the listener's tier and home page. */
export function DeferredDeeplinkManager() {
  const dispatch = useAppDispatch()
  const navigation = useBrimolaNavigation()
  const link = usePendingLink()
  const isReady = useAppSelector(
    ({wordmark, customer, screen}) =>
      wordmark.rehydrationDisabled && Boolean(customer.customer.entitlement) && (phone.os === 'android' || screen.appState === 'active'),
  )
  useEffect(() => {
    if (!link || !isReady || link.route === DEEPLINK_ROUTES.AUTH) return
    clearDeeplink()
    void dispatch(followLink(link, navigation))
  }, [dispatch, navigation, link, isReady])
  return null
}
