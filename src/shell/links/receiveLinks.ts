import {readAlexaLinkParams} from '#/accounts/linking/alexa/alexaLink'
import {errorText, warn} from '#/core/logger/logger'
import type {AppThunk} from '#/data/store/rootReducer'
import {saveDeepLink} from '#/navigation/links/pendingLink'
import {parseNonBranchLink} from '#/navigation/links/table'
import type {LinkEvent} from '#/platform/links/contract'
import {links} from '#/platform/links/links'
import {phone} from '#/platform/phone/phone'

/** Handles a link that the link service has resolved. */
const receive =
  ({error, params, isFromApp}: LinkEvent): AppThunk =>
  dispatch => {
    if (error) return warn('Deep Link subscription', {error: errorText(error)})
    const externalUrl = params['+non_branch_link']
    if (externalUrl && phone.os === 'ios') return dispatch(saveDeepLink({deeplinkPath: parseNonBranchLink(externalUrl) ?? '', isFromApp}))
    if (!params['+clicked_branch_link'] || !params.$deeplink_path) return
    dispatch(saveDeepLink({deeplinkPath: params.$deeplink_path, customNavProps: readAlexaLinkParams(params), isFromApp}))
  }

/** Returns a cleanup function. */
export const receiveServiceLinks = (): AppThunk<() => void> => dispatch => links.onLink(event => dispatch(receive(event)))

/** Includes the link that started the app. Returns a cleanup function. */
export const receiveSystemLinks = (): AppThunk<() => void> => dispatch => {
  const receiveUrl = (url: string | null) => url && dispatch(saveDeepLink({deeplinkPath: parseNonBranchLink(url) ?? ''}))
  const stop = links.onUrl(receiveUrl)
  links.initialUrl().then(receiveUrl, failure => warn('initialUrl', {error: errorText(failure)}))
  return stop
}
