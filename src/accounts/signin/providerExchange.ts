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
import type {AppThunk} from '#/data/store/rootReducer'

// Exchanges a provider's token for a session, or opens the screen where the user enters what is missing.

type Navigation = Pick<NativeStackNavigationProp<ScreenParams>, 'reset' | 'replace'>
type Params = ScreenParams[typeof SCREEN_3P_CONFIRM]

/** Resets the stack to the welcome screen and the sign-in options, with `top` above them if given. */
export function resetToSignInOptions(
  navigation: Navigation,
  {top, params}: {top?: {name: keyof ScreenParams; params?: object}; params?: ScreenParams[typeof SCREEN_AUTH_SIGNIN_OPTIONS]} = {},
) {
  const routes = [{name: SCREEN_AUTH_LANDING}, {name: SCREEN_AUTH_SIGNIN_OPTIONS, params}, ...(top ? [top] : [])]
  navigation.reset({index: routes.length - 1, routes} as Parameters<Navigation['reset']>[0])
}

type Exchange = {params: Params; confirmedEmail?: string}

/** The back end creates an account only with a `confirmedEmail`. Undefined if the request failed. */
export async function exchangeToken({params, confirmedEmail}: Exchange): Promise<FederatedTokenSignInResult | undefined> {
  const response = await swapToken({
    provider: federatedAnd3pMapping[params.thirdPartyNameParam],
    token: params.providerTokenParam,
    fullName: params.fullNameParam ?? undefined,
    delayAccountCreation: confirmedEmail === undefined,
    confirmedEmail,
  })
  const result = response?.data.federatedTokenSignIn ?? undefined
  trace(`handleToken:: status: ${result?.status}`)
  return result
}

type ExistingAccount = {navigation: Navigation; response: FederatedTokenSignInResult; params: Params; isLinkingEnabled: boolean; setEmail(email: string): void}

/** The e-mail address already has an account: the user signs in with its password, or learns which provider to use. */
export const leadToExistingAccount =
  ({navigation, response: {email, existingProviders}, params, isLinkingEnabled, setEmail}: ExistingAccount): AppThunk<Promise<void>> =>
  async dispatch => {
    trace(isLinkingEnabled ? 'handleToken:: EMAIL_ALREADY_EXISTS - linkingEnabled' : 'handleToken:: EMAIL_ALREADY_EXISTS - linkingDisabled')
    await signOut(dispatch)
    if (!isLinkingEnabled) return resetToSignInOptions(navigation, {top: {name: SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN, params: {emailFromToken: email}}})
    setEmail(email ?? '')
    const currentLinkedProvider = existingProviders?.[0]
    if (currentLinkedProvider) return navigation.replace(SCREEN_3P_RETURN_TO_LOGIN, {currentLinkedProvider})
    const {thirdPartyNameParam, providerTokenParam} = params
    navigation.replace(SCREEN_3P_EXISTING_ACCOUNT, {thirdPartyNameParam, providerTokenParam})
  }
