import {useThirdPartyText} from '#/accounts/session/onboardingTexts'

export function useLoggedInSuccessThirdPartyText() {
  const text = useThirdPartyText()
  return {
    headerText: text('loggedInSuccessHeader'),
    bodyText: text('loggedInSuccessBody'),
    continueButtonText: text('loggedInSuccessContinueButton'),
    continueButtonAccessibilityHint: text('loggedInSuccessContinueButton_accessibility_hint'),
    buttonSeperatorText: text('loggedInOr'),
    linkButtonText: text('loggedInLinkButton'),
    linkButtonAccessibilityHint: text('loggedInLinkButton_accessibility_hint'),
  }
}

export function useLinkBrimolaAccountText() {
  const text = useThirdPartyText()
  return {
    linkBrimolaHeader: text('linkBrimolaHeader'),
    /** The caller inserts the provider's name between two parts, or else uses `bodyFallback`. */
    bodyParts: text('linkBrimolaBody').split('{provider}'),
    bodyFallback: 'Make it easier to log in by linking your third party and Brimola accounts. You only need to do this once.',
    linkBrimolaLogIn: text('linkBrimolaLogIn'),
    linkBrimolaLogInAccessibilityHint: text('linkBrimolaLogIn_accessibility_hint'),
    linkBrimolaForgotPassword: text('linkBrimolaForgotPassword'),
    linkBrimolaForgotPasswordAccessibilityHint: text('linkBrimolaForgotPassword_accessibility_hint'),
  }
}
