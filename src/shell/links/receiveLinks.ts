import {readAssistantParams} from '#/accounts/linking/alexa/alexaLink'
import {errorText, warn} from '#/core/logger/logger'
import type {AsyncAction} from '#/data/store/rootReducer'
import {saveDeepLink} from '#/navigation/links/pendingLink'
import {parseNonBranchLink} from '#/navigation/links/table'
import type {LinkEvent} from '#/platform/links/contract'
import {links} from '#/platform/links/links'
import {phone} from '#/platform/phone/phone'

/** What the link service has resolved. */
const receive =
  ({error, params, isFromApp}: LinkEvent): AsyncAction<void> =>
  dispatch => {
    if (error) return warn('Deep Link subscription', {error: errorText(error)})
    const foreign = params['+non_branch_link']
    if (foreign && phone.os === 'ios') return dispatch(saveDeepLink({deeplinkPath: parseNonBranchLink(foreign) ?? '', isFromApp}))
    if (!params['+clicked_branch_link'] || !params.$deeplink_path) return
    dispatch(saveDeepLink({deeplinkPath: params.$deeplink_path, customNavProps: readAssistantParams(params), isFromApp}))
  }

/** Gives the function that ends it, as the other one does. */
export const receiveServiceLinks = (): AsyncAction<() => void> => dispatch => links.onLink(event => dispatch(receive(event)))

/** The link that started the application is one of them. */
export const receiveSystemLinks = (): AsyncAction<() => void> => dispatch => {
  const take = (url: string | null) => url && dispatch(saveDeepLink({deeplinkPath: parseNonBranchLink(url) ?? ''}))
  const stop = links.onUrl(take)
  links.initialUrl().then(take, failure => warn('initialUrl', {error: errorText(failure)}))
  return stop
}
