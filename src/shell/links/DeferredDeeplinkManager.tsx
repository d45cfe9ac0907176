import {useEffect} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {usePendingLink} from '#/navigation/links/pendingLink'
import {DEEPLINK_ROUTES} from '#/navigation/links/table'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {phone} from '#/platform/phone/phone'
import {followLink} from './followLink'

/** Follows the pending link once the user's tier and home page are known. */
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
    void dispatch(followLink(link, navigation))
  }, [dispatch, navigation, link, isReady])
  return null
}
