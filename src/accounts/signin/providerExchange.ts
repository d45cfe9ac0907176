import type {NativeStackNavigationProp} from '@react-navigation/native-stack'
import {federatedAnd3pMapping} from '#/accounts/session/onboardingTexts'
import {signOut} from '#/accounts/session/signOut'
import {trace} from '#/core/logger/logger'
import {swapToken} from '#/data/api/identity'
import type {FederatedTokenSignInResult} from '#/data/content/records'
import {
  type SCREEN_3P_CONFIRM,
  SCREEN_3P_EXISTING_ACCOUNT,
  SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN,
  SCREEN_3P_RETURN_TO_LOGIN,
  SCREEN_AUTH_LANDING,
  SCREEN_AUTH_SIGNIN_OPTIONS,
  type ScreenParams,
} from '#/data/screens'
import type {AsyncAction} from '#/data/store/rootReducer'

// A provider's token becomes a session, or a screen that asks the listener for what is missing.

type Navigation = Pick<NativeStackNavigationProp<ScreenParams>, 'reset' | 'replace'>
type Params = ScreenParams[typeof SCREEN_3P_CONFIRM]

/** The sign-in options over the welcome screen, and one more screen on top of them if it is given. */
export function resetToSignInOptions(
  navigation: Navigation,
  {top, params}: {top?: {name: keyof ScreenParams; params?: object}; params?: ScreenParams[typeof SCREEN_AUTH_SIGNIN_OPTIONS]} = {},
) {
  const routes = [{name: SCREEN_AUTH_LANDING}, {name: SCREEN_AUTH_SIGNIN_OPTIONS, params}, ...(top ? [top] : [])]
  navigation.reset({index: routes.length - 1, routes} as Parameters<Navigation['reset']>[0])
}

type Exchange = {params: Params; confirmedEmail?: string}

/** Only with a confirmed address does the back end create an account. Nothing when it did not answer. */
export async function exchangeToken({params, confirmedEmail}: Exchange): Promise<FederatedTokenSignInResult | undefined> {
  const answer = await swapToken({
    provider: federatedAnd3pMapping[params.thirdPartyNameParam],
    token: params.providerTokenParam,
    fullName: params.fullNameParam ?? undefined,
    delayAccountCreation: confirmedEmail === undefined,
    confirmedEmail,
  })
  const result = answer?.data.federatedTokenSignIn ?? undefined
  trace(`exchangeToken:: status: ${result?.status}`)
  return result
}

type Found = {navigation: Navigation; answer: FederatedTokenSignInResult; params: Params; isLinkingEnabled: boolean; setEmail(email: string): void}

/** The address has an account already: its listener proves that with the password, or hears which way leads in. */
export const leadToExistingAccount =
  ({navigation, answer: {email, existingProviders}, params, isLinkingEnabled, setEmail}: Found): AsyncAction =>
  async dispatch => {
    trace(`leadToExistingAccount:: linking is ${isLinkingEnabled ? 'enabled' : 'disabled'}`)
    await signOut(dispatch)
    if (!isLinkingEnabled) return resetToSignInOptions(navigation, {top: {name: SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN, params: {emailFromToken: email}}})
    setEmail(email ?? '')
    const currentLinkedProvider = existingProviders?.[0]
    if (currentLinkedProvider) return navigation.replace(SCREEN_3P_RETURN_TO_LOGIN, {currentLinkedProvider})
    const {thirdPartyNameParam, providerTokenParam} = params
    navigation.replace(SCREEN_3P_EXISTING_ACCOUNT, {thirdPartyNameParam, providerTokenParam})
  }
