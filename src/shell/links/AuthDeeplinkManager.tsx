import {useEffect} from 'react'
import {useAppDispatch, useSelectorRef} from '#/data/store/hooks'
import type {SCREEN_AUTH, ScreenParams} from '#/navigation/screens'
import {openSignedOut} from '#/shell/navigation/landing'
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
