import {useEffect} from 'react'
import {useSelectorRef} from '#/data/store/hooks'
import {clearDeeplink, usePendingLink} from '#/navigation/links/pendingLink'
import {DEEPLINK_ROUTES} from '#/navigation/links/table'
import {openSignedOut} from '#/navigation/rootNavigation'

/** Opens a pending sign-up link, unless a user is signed in. */
export function AuthDeeplinkManager() {
  const link = usePendingLink()
  const hasUser = useSelectorRef(state => state.startup.hasCachedUser)
  useEffect(() => {
    if (link?.route !== DEEPLINK_ROUTES.AUTH) return
    if (!hasUser.current && link.navProps) openSignedOut({...link.navProps, initial: false})
    clearDeeplink()
  }, [link, hasUser])
  return null
}
