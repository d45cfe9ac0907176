import {useSyncExternalStore} from 'react'
import {trace, warn} from '#/core/logger/logger'
import type {AlexaLinkParams} from '#/data/screens'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {disableRehydration} from '#/data/store/slices/wordmark'
import {createListeners} from '#/platform/listeners'
import {DEEPLINK_ROUTES, getDeeplinkConfig, type ParsedDeeplink, parseDeeplinkPath, shouldDisableRehydration} from './table'

// Stores a deep link until its screen can open, if necessary until after a sign-in. A newer link replaces it.

/** `isFromApp`: the user pressed the link in the app itself. */
export type PendingLink = ParsedDeeplink & {isFromApp: boolean}

let pending: PendingLink | null = null
const changes = createListeners()

function setPending(link: PendingLink | null) {
  pending = link
  changes.notify()
}

export const usePendingLink = (): PendingLink | null => useSyncExternalStore(changes.add, () => pending)

export const clearDeeplink = () => setPending(null)

/** Clears the link unless a newer one has replaced it. */
export const clearPendingLink = (link: PendingLink) => pending === link && clearDeeplink()

// Cleared only if the user was on the signed-in screens. The sign-in itself may also sign out a previous user, and must keep the link.
onSignOut({
  name: 'pending link',
  end: dispatch => dispatch((_, getState) => getState().startup.showAuthenticatedNavigationStack && clearDeeplink()),
})

const ROUTES_WITH_ID: readonly string[] = [DEEPLINK_ROUTES.SHOW, DEEPLINK_ROUTES.EPISODE, DEEPLINK_ROUTES.COLLECTION]

/** Adds the parameters of the voice assistant to its link. Returns null if a required parameter or id is missing. */
function withParams(link: ParsedDeeplink | null, assistant?: AlexaLinkParams | null): ParsedDeeplink | null {
  if (link?.route === DEEPLINK_ROUTES.ALEXA) return assistant ? {...link, navProps: assistant} : null
  return link?.navProps || !ROUTES_WITH_ID.includes(link?.route ?? '') ? link : null
}

export type LinkToSave = {deeplinkPath: string; customNavProps?: AlexaLinkParams | null; isFromApp?: boolean}

/** Logs links without their query, which may contain secrets. */
export const saveDeepLink =
  ({deeplinkPath, customNavProps, isFromApp = false}: LinkToSave): AppThunk =>
  dispatch => {
    const deeplinkConfig = getDeeplinkConfig(deeplinkPath)
    const link = withParams(parseDeeplinkPath({deeplinkPath, deeplinkConfig}), customNavProps)
    if (!link) return warn(`No deep link config matching path: ${deeplinkPath.split('?')[0]}`)
    if (shouldDisableRehydration(deeplinkConfig)) dispatch(disableRehydration())
    trace(`DeeplinkProvider::saved deeplink: ${link.route}`)
    setPending({...link, isFromApp})
  }
