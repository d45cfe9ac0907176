import {shallowEqual} from 'react-redux'
import {onboarding as builtIn} from '#/core/config/texts'
import {useAppSelector} from '#/data/store/hooks'

// ---- Sign-in methods

export const THIRD_PARTY_GOOGLE = 'Google'
export const THIRD_PARTY_APPLE = 'Apple'
export const THIRD_PARTY_AMAZON = 'Amazon'
export const EMAIL = 'email'
export type ThirdPartyName = typeof THIRD_PARTY_GOOGLE | typeof THIRD_PARTY_APPLE | typeof THIRD_PARTY_AMAZON

type Mapping = {
  readonly Google: 'Google'
  readonly SignInWithApple: 'Apple'
  readonly LoginWithAmazon: 'Amazon'
  readonly Apple: 'SignInWithApple'
  readonly Amazon: 'LoginWithAmazon'
  // Identities without a sign-in button
  readonly COGNITO?: undefined
  readonly Facebook?: undefined
}

/** Maps a provider's name in the app to its back-end name, and back. */
export const federatedAnd3pMapping: Mapping = {
  Google: 'Google',
  SignInWithApple: 'Apple',
  LoginWithAmazon: 'Amazon',
  Apple: 'SignInWithApple',
  Amazon: 'LoginWithAmazon',
}

export {LinkFederatedIdentityResponseStatus as LinkStatus} from '#/data/graphql/enums'

// ---- Feature flags

export function useThirdPartyEnabled() {
  const logins = useAppSelector(state => state.config.third_party_logins, shallowEqual)
  return {
    googleSignInEnabled: logins.google_sign_in ?? false,
    appleSignInEnabled: logins.apple_sign_in ?? false,
    amazonSignInEnabled: logins.amazon_sign_in ?? false,
  }
}

/** Whether a provider can be linked to an existing account with the same e-mail address. */
export const useLinkingEnabled = (): boolean => useAppSelector(state => Boolean(state.config.third_party_logins.linking_enabled))

// ---- Texts. The remote configuration replaces the built-in texts as a whole, so missing keys need a fallback here.

type Texts<Source> = {[Key in keyof Source as Source[Key] extends string ? Key : never]?: string}
type SignInTexts = Texts<typeof builtIn>
type ThirdPartyTexts = Texts<typeof builtIn.third_party>

const fallbacks: ThirdPartyTexts = {
  ...(builtIn.third_party as ThirdPartyTexts),
  existingAccountLink_affirmative_accessibility_hint: 'Links your third party account to your Brimola account.',
  existingAccountLink_negative_accessibility_hint: 'Navigates to Return to Log In screen.',
  returnToLogIn_affirmative_accessibility_hint: 'Navigates to Log In screen',
  loggedInSuccessHeader: '*Logged In',
  loggedInSuccessBody: '*Successfully logged in with: ',
  loggedInSuccessContinueButton: '*Continue',
  loggedInSuccessContinueButton_accessibility_hint: 'Navigate to Home Screen',
  loggedInLinkButton: '*Link Existing Brimola Account',
  loggedInOr: '*Or',
}

/** Returns a function that looks up a text by its key and fills in `{provider}`. */
export function useThirdPartyText(provider?: string) {
  const configured: ThirdPartyTexts | undefined = useAppSelector(state => state.config.onboarding.third_party, shallowEqual)
  return (key: keyof ThirdPartyTexts): string => {
    const text = configured?.[key] ?? fallbacks[key] ?? ''
    return provider === undefined ? text : text.replace('{provider}', () => provider)
  }
}

/** A provider's display name. Other names are returned unchanged. */
export function useThirdPartyDisplayName(name: string): string
export function useThirdPartyDisplayName(name?: string): string | undefined
export function useThirdPartyDisplayName(name?: string): string | undefined {
  const providers = useAppSelector(state => state.config.onboarding.third_party?.providers, shallowEqual)
  if (name === THIRD_PARTY_GOOGLE) return providers?.googleDisplayName ?? '*Google'
  if (name === THIRD_PARTY_AMAZON) return providers?.amazonDisplayName ?? '*Amazon'
  if (name === THIRD_PARTY_APPLE) return providers?.appleDisplayName ?? '*Apple'
  return name
}

export function useSignInOptionsText() {
  const configured: SignInTexts | undefined = useAppSelector(state => state.config.onboarding, shallowEqual)
  const text = (key: keyof SignInTexts): string => configured[key] ?? (builtIn as SignInTexts)[key] ?? ''
  return {
    headerWelcomeText: text('signin_options_welcome_text'),
    headerCallToActionText: text('signin_options_call_to_action_text'),
    toSignUpButtonText: text('signin_options_continue'),
    toSignUpAccessibilityHint: text('signin_options_continue_accessibility_hint'),
    tokenExpiryMessage: text('token_expiry_message'),
    ...useThirdPartyEnabled(),
  }
}

export function useSettingsLinkText(provider?: string) {
  const text = useThirdPartyText(provider)
  return {
    settingsLinkText: text('linkBrimolaSettingsText'),
    confirmModalHeaderMessage: text('linkConfirmModalHeader'),
    confirmModalBodyMessage: text('linkConfirmModalBody'),
    unlinkConfirmModalHeaderMessage: text('unlinkConfirmModalHeader'),
    unlinkConfirmModalBodyMessage: text('unlinkConfirmModalBody'),
  }
}

export function useAccountLinkSuccessText(provider: string) {
  const text = useThirdPartyText(provider)
  return {
    headerLinkSuccess: text('accountLinkSuccessHeader'),
    linkedSuccessMessage: text('accountLinkSuccessText'),
    buttonText: text('accountLinkSuccessButton'),
    buttonAccessibilityHint: text('accountLinkSuccessButton_accessibility_hint'),
  }
}

export function useEmailConfirmText() {
  const text = useThirdPartyText()
  return {
    confirmHeaderText: text('emailConfirmHeader'),
    confirmBodyText: text('emailConfirmBody'),
    confirmLegalText: text('emailConfirmLegal'),
    confirmLegalInstructionsText: text('emailConfirmLegalInstructions'),
  }
}

export function useExistingAccountFoundText(provider?: string) {
  const text = useThirdPartyText(useThirdPartyDisplayName(provider))
  return {
    headerExistingAccountText: text('existingAccountHeader'),
    continueWith: text('existingAccountLink'),
    existingAccountLinkBodySub: text('existingAccountLink_body_sub'),
    affirmative: text('existingAccountLink_affirmative'),
    affirmativeAccessibilityHint: text('existingAccountLink_affirmative_accessibility_hint'),
    negative: text('existingAccountLink_negative'),
    negativeAccessibilityHint: text('existingAccountLink_negative_accessibility_hint'),
    newCustomersOnlyText: text('existingAccountLink_disabled'),
  }
}

export function useReturnToLoginText(provider: string) {
  const text = useThirdPartyText(provider)
  return {
    headerReturnToLogIn: text('returnToLogInHeader'),
    bodyReturnToLoginMessage: text('returnToLogInBody'),
    affirmative: text('returnToLogIn_affirmative'),
    affirmativeAccessibilityHint: text('returnToLogIn_affirmative_accessibility_hint'),
  }
}

export function useLoadingScreenText(provider: string) {
  const text = useThirdPartyText(useThirdPartyDisplayName(provider))
  return {
    loadingMessage: text('loading'),
    authenticationFailed: text('loadingAuthenticationFailed'),
    authenticationFailedMessage: text('loadingAuthenticationFailedMessage'),
    authenticationFailedRetryMessage: text('loadingAuthenticationFailedRetryMessage'),
    tryAgain: text('loadingTryAgain'),
    tryAgainAccessibilityHint: text('loadingTryAgain_accessibility_hint'),
    returnToLogIn: text('loadingReturnLogIn'),
    returnToLogInAccessibilityHint: text('loadingReturnLogIn_accessibility_hint'),
    connectedToAnotherAccountMessage: text('connectedToAnotherAccountText'),
  }
}
