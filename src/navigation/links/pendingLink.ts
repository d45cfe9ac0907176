import {useSyncExternalStore} from 'react'
import {trace, warn} from '#/core/logger/logger'
import type {AssistantParams} from '#/data/screens'
import {onSignOut} from '#/data/session/signOutHooks'
import type {AsyncAction} from '#/data/store/rootReducer'
import {disableRehydration} from '#/data/store/slices/wordmark'
import {createListeners} from '#/platform/listeners'
import {DEEPLINK_ROUTES, getDeeplinkConfig, type ParsedDeeplink, parseDeeplinkPath, shouldDisableRehydration} from './table'

// A link waits here until the screens that it leads to are ready for it, through a sign-in if need be. A later one takes its place.

/** `isFromApp`: the user pressed it on one of the application's own screens. */
export type PendingLink = ParsedDeeplink & {isFromApp: boolean}

let pending: PendingLink | null = null
const changes = createListeners()

function setPending(link: PendingLink | null) {
  pending = link
  changes.notify()
}

export const usePendingLink = (): PendingLink | null => useSyncExternalStore(changes.add, () => pending)

export const clearDeeplink = () => setPending(null)

/** A newer link may wait by now. */
export const doneWith = (link: PendingLink) => pending === link && clearDeeplink()

// Outlives the sign-outs within a sign-in: it goes with a listener who was inside.
onSignOut({
  name: 'pending link',
  end: dispatch => dispatch((_, getState) => getState().startup.showAuthenticatedNavigationStack && clearDeeplink()),
})

const NAMES_SOMETHING: readonly string[] = [DEEPLINK_ROUTES.SHOW, DEEPLINK_ROUTES.EPISODE, DEEPLINK_ROUTES.COLLECTION]

/** The link with what the assistant asks for, where it is the assistant's. Null: it does not say what to open. */
function complete(link: ParsedDeeplink | null, assistant?: AssistantParams | null): ParsedDeeplink | null {
  if (link?.route === DEEPLINK_ROUTES.ALEXA) return assistant ? {...link, navProps: assistant} : null
  return link?.navProps || !NAMES_SOMETHING.includes(link?.route ?? '') ? link : null
}

export type LinkToSave = {deeplinkPath: string; customNavProps?: AssistantParams | null; isFromApp?: boolean}

/** What is logged of a link has no query, which may hold somebody's secret. */
export const saveDeepLink =
  ({deeplinkPath, customNavProps, isFromApp = false}: LinkToSave): AsyncAction<void> =>
  dispatch => {
    const deeplinkConfig = getDeeplinkConfig(deeplinkPath)
    const link = complete(parseDeeplinkPath({deeplinkPath, deeplinkConfig}), customNavProps)
    if (!link) return warn(`No deep link config matching path: ${deeplinkPath.split('?')[0]}`)
    if (shouldDisableRehydration(deeplinkConfig)) dispatch(disableRehydration())
    trace(`saved deeplink: ${link.route}`)
    setPending({...link, isFromApp})
  }
