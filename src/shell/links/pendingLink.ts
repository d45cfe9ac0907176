import {useSyncExternalStore} from 'react'
import {trace, warn} from '#/core/logger/logger'
import {whenListenerLeaves} from '#/data/session/leaving'
import type {AsyncAction} from '#/data/store/rootReducer'
import {disableRehydration} from '#/data/store/slices/wordmark'
import {createListeners} from '#/platform/listeners'
import {DEEPLINK_ROUTES, getDeeplinkConfig, type ParsedDeeplink, parseDeeplinkPath, shouldDisableRehydration} from './table'

// A link waits here until the screens that it leads to are ready for it, through a sign-in if need be. A later one takes its place.

let pending: ParsedDeeplink | null = null
const changes = createListeners()

function setPending(link: ParsedDeeplink | null) {
  pending = link
  changes.tell()
}

export const usePendingLink = (): ParsedDeeplink | null => useSyncExternalStore(changes.add, () => pending)

export const clearDeeplink = () => setPending(null)

// Outlives the sign-outs within a sign-in: it goes with a listener who was inside.
whenListenerLeaves({
  name: 'pending link',
  end: dispatch => dispatch((_, getState) => getState().startup.showAuthenticatedNavigationStack && clearDeeplink()),
})

const LEADS_NOWHERE_WITHOUT: Partial<Record<string, string>> = {
  [DEEPLINK_ROUTES.SHOW]: 'a show',
  [DEEPLINK_ROUTES.EPISODE]: 'an episode',
  [DEEPLINK_ROUTES.COLLECTION]: 'a collection',
  [DEEPLINK_ROUTES.ALEXA]: 'the assistant’s request',
}

type Save = {deeplinkPath: string; customNavProps?: Record<string, unknown> | null}

/** What is logged of a link has no query, which may hold somebody's secret. */
export const saveDeepLink =
  ({deeplinkPath, customNavProps}: Save): AsyncAction<void> =>
  dispatch => {
    const path = deeplinkPath.split('?')[0]
    const deeplinkConfig = getDeeplinkConfig(deeplinkPath)
    if (!deeplinkConfig) return warn(`No deep link config matching path: ${path}`)
    const parsed = parseDeeplinkPath({deeplinkPath, deeplinkConfig})
    const navProps = {...parsed?.navProps, ...customNavProps}
    const missing = Object.keys(navProps).length === 0 && LEADS_NOWHERE_WITHOUT[deeplinkConfig.route]
    if (!parsed || missing) return warn(`No deep link config matching path: ${path}`, {missing: missing || 'a readable path'})
    if (shouldDisableRehydration(deeplinkConfig)) dispatch(disableRehydration())
    trace(`saved deeplink: ${parsed.route}`)
    setPending({...parsed, navProps})
  }
