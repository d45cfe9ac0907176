import {useContext, useState} from 'react'
import {StyleSheet} from 'react-native'
import {TokenSwapStatus} from '#/accounts/session/credentials'
import {useEmailConfirmText, useLinkingEnabled} from '#/accounts/session/onboardingTexts'
import {signUp} from '#/accounts/session/signIn'
import {signOut} from '#/accounts/session/signOut'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {ERROR_TYPE_EMAIL_FORMAT_INVALID, ERROR_TYPE_SIGNUP_DEFAULT, isValidEmail, PLACEHOLDER_EMAIL, validateInputs} from '#/accounts/session/validation'
import {errorText, error as logError, trace} from '#/core/logger/logger'
import {parseName, removeSpaces} from '#/core/text'
import {ATTRIBUTES, EVENTS} from '#/data/analytics/events'
import {setAnalyticsUserAttributes} from '#/data/analytics/identity'
import {trackEvents} from '#/data/analytics/track'
import type {FederatedTokenSignInResult} from '#/data/content/records'
import {SCREEN_3P_CONFIRM, SCREEN_AUTH, SCREEN_AUTH_SIGNIN_OPTIONS, SCREEN_SIGNUP_OPTIONAL_INFO, type ScreenProps} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {EmailInput} from '#/design/form/EmailInput'
import type {ErrorState} from '#/design/form/Field'
import {FormHeading} from '#/design/form/FormHeading'
import {FormScreen} from '#/design/form/FormScreen'
import {SubmitButton} from '#/design/form/SubmitButton'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {useErrorMessage} from '#/design/form/useErrorMessage'
import {useSubmit} from '#/design/form/useSubmit'
import {Text} from '#/design/Text'
import {ToastContext} from '#/design/toasts/contexts'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import {withBackground} from '#/design/widgets/withBackground'
import {PageLink} from '../PageLink'
import {SignUpContext} from '../signup/contexts'
import {useScreenName} from '../useScreenName'
import {exchangeToken, leadToExistingAccount, resetToSignInOptions} from './providerExchange'

/** A new user from a provider confirms the e-mail address, which creates the account. */
export const ThirdPartyConfirm = withBackground(({navigation, route: {params}}: ScreenProps<typeof SCREEN_3P_CONFIRM>) => {
  const dispatch = useAppDispatch()
  const texts = useEmailConfirmText()
  const hint = useErrorMessage(PLACEHOLDER_EMAIL)
  const invalidFormat = useErrorMessage(ERROR_TYPE_EMAIL_FORMAT_INVALID)
  const failed = useErrorMessage(ERROR_TYPE_SIGNUP_DEFAULT)
  const isLinkingEnabled = useLinkingEnabled()
  const asksForDetails = useAppSelector(state => state.config.onboarding.optional_screen_display === true)
  const {email, setEmail} = useContext(SignUpContext)
  const {showToastNotification} = useContext(ToastContext)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const [emailError, setEmailError] = useState<ErrorState>(false)
  useScreenName(SCREEN_AUTH, SCREEN_3P_CONFIRM)

  const edit = (text: string) => {
    setEmail(removeSpaces(text))
    if (emailError && isValidEmail(text)) setEmailError(false)
  }

  const createAccount = async ({code, user, email: address}: FederatedTokenSignInResult) => {
    if (!code) throw new Error('handleToken:: NEW_USER but did not return federatedTokenSignIn.code')
    const {thirdPartyNameParam, fullNameParam} = params
    const account = {username: address ?? email, customerId: user ?? undefined, code, thirdPartyNameParam}
    const result = await dispatch(signUp({...account, attributes: {name: fullNameParam ?? ''}}))
    if ('error' in result) throw new Error(result.error)

    const {first, last} = parseName(fullNameParam ?? '')
    const login = {email_address: email, login_method: thirdPartyNameParam}
    void setAnalyticsUserAttributes([{key: ATTRIBUTES.THIRD_PARTY_EMAIL_CONFIRMED, value: 'true'}])
    trackEvents([
      {eventName: EVENTS.CREATE_ACCOUNT_SUCCESS, props: {...login, screen_name: SCREEN_AUTH_SIGNIN_OPTIONS, firstName: first, lastName: last}},
      {eventName: EVENTS.CREATE_ACCOUNT_EMAIL_CONFIRMATION, props: {...login, screen_name: SCREEN_3P_CONFIRM, feature: '3p linking'}},
    ])
    if (asksForDetails) navigation.replace(SCREEN_SIGNUP_OPTIONAL_INFO)
    else navigateToNextScreen()
  }

  const check = () => validateInputs({email, handleEmailError: () => setEmailError(invalidFormat ?? true)})
  const send = async () => {
    try {
      const response = await exchangeToken({params, confirmedEmail: email})
      if (!response?.status) throw new Error('Invalid Token')
      if (response.status === TokenSwapStatus.NEW_USER) await createAccount(response)
      else {
        trace(`User entered in an existing email: ${response.status}`)
        await dispatch(leadToExistingAccount({navigation, response, params, isLinkingEnabled, setEmail}))
      }
      return true
    } catch (failure) {
      logError('handleError received error', {error: errorText(failure)})
      showToastNotification({text: failed ?? '', type: 'error', key: email})
      await signOut(dispatch)
      return false
    }
  }
  const form = useSubmit({check, send})
  useDisabledBackButton(form.isBusy)

  return (
    <FormScreen onBack={() => !form.isBusy && resetToSignInOptions(navigation)} refusals={form.refusals}>
      <FormHeading text={texts.confirmHeaderText} />
      <Text textStyle="body16" style={styles.body}>
        {texts.confirmBodyText}
      </Text>
      {/* No submit from the keyboard: the user agrees to the terms below by pressing "Create Account". */}
      <EmailInput value={email} onChange={edit} error={emailError} hint={hint} editable={!form.isBusy} returnKeyType="next" />
      <Text textStyle="bodyMuted14" style={styles.legal}>
        {`${texts.confirmLegalText} `}
        <PageLink title="Terms of Service" path="app-terms" />
        {', '}
        <PageLink title="Privacy Policy" path="app-privacy-policy" />
        {`${texts.confirmLegalInstructionsText} `}
        <Text textStyle="bodyMuted14" style={styles.bold}>
          {'Settings > My Account'}
        </Text>
        .
      </Text>
      <SubmitButton
        form={form}
        title="Create Account"
        buttonTextStyle="buttonLarge"
        accessibilityHint="Submit Confirm form"
        testID="confirmSubmit"
        style={styles.button}
      />
    </FormScreen>
  )
})

const styles = StyleSheet.create({
  body: {marginTop: 16},
  legal: {marginTop: 40},
  bold: {fontFamily: DEFAULT_FONT.FONT_700},
  button: {marginTop: 24},
})
