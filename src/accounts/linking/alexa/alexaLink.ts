import {shallowEqual} from 'react-redux'
import {alexa as builtIn} from '#/core/config/texts'
import {ALEXA_REDIRECT_URIS} from '#/core/env'
import {errorText, warn} from '#/core/logger/logger'
import type {AlexaLinkParams} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import type {LinkData} from '#/platform/links/contract'
import {links} from '#/platform/links/links'

const KNOWN_ADDRESSES = ALEXA_REDIRECT_URIS.split(/[\s,]+/).filter(Boolean)

/** Parses the assistant's OAuth link. The code grants access to the user's account, so only known redirect URIs are accepted. */
export function readAlexaLinkParams({redirect_uri: redirectUri, client_id: clientID, state: alexaState, scope: alexaScope}: LinkData): AlexaLinkParams | null {
  if (!redirectUri || !clientID || !alexaState || !alexaScope || !KNOWN_ADDRESSES.includes(redirectUri)) return null
  return {redirectUri, clientID, alexaState, alexaScope}
}

const withQuery = (address: string, values: Record<string, string>) => {
  const query = Object.entries(values).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
  return `${address}${address.includes('?') ? '&' : '?'}${query.join('&')}`
}

export const getAlexaSuccessURL = ({redirectUri, alexaState, authCode}: Pick<AlexaLinkParams, 'redirectUri' | 'alexaState'> & {authCode: string}) =>
  withQuery(redirectUri, {code: authCode, state: alexaState, source: 'app'})

export const getAlexaErrorURL = ({redirectUri, alexaState}: Pick<AlexaLinkParams, 'redirectUri' | 'alexaState'>) =>
  withQuery(redirectUri, {error: 'access_denied', state: alexaState, error_description: 'The user denied the request. '})

/** Does not use `openUrl`, which logs the URL: this one may contain the authorization code. */
export const answerAssistant = (address: string) => void links.open(address).catch(failure => warn('answerAssistant', {error: errorText(failure)}))

type Alexa = {link_screen?: Partial<typeof builtIn.link_screen>; loading_screen?: Partial<typeof builtIn.loading_screen>}
const useAlexaTexts = (): Alexa | undefined => useAppSelector(state => state.config.alexa, shallowEqual)

export const useAlexaLinkText = () => ({...builtIn.link_screen, ...useAlexaTexts()?.link_screen})

export function useAlexaLoadingText() {
  const {loading_line_1, loading_line_2} = useAlexaTexts()?.loading_screen ?? {}
  return {line1: loading_line_1 || builtIn.loading_screen.loading_line_1, line2: loading_line_2 || builtIn.loading_screen.loading_line_2}
}
