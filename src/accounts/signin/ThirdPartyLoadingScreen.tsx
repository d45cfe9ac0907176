import {useContext, useEffect, useEffectEvent, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {TokenSwapStatus} from '#/accounts/session/credentials'
import {useLinkingEnabled, useLoadingScreenText} from '#/accounts/session/onboardingTexts'
import {signOutOfProvider} from '#/accounts/session/providers'
import {signIn} from '#/accounts/session/signIn'
import {signOut} from '#/accounts/session/signOut'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {FailurePanel} from '#/catalogue/ThirdPartyError'
import {error, trace} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {FederatedTokenSignInResult} from '#/data/content/records'
import {SCREEN_3P_CONFIRM, SCREEN_3P_LOADING, SCREEN_AUTH_SIGNIN_OPTIONS, type ScreenProps} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {LargeButton} from '#/design/LargeButton'
import {ProviderLogo} from '#/design/logos/ProviderLogo'
import {Loader} from '#/design/primitives/Loader'
import {Text} from '#/design/Text'
import {authStyles} from '#/design/tokens/authStyles'
import {colors} from '#/design/tokens/colors'
import {withBackground} from '#/design/widgets/withBackground'
import {latestOnly} from '#/platform/async/staleResponses'
import {SignUpContext} from '../signup/contexts'
import {useScreenName} from '../useScreenName'
import {exchangeToken, leadToExistingAccount, resetToSignInOptions} from './providerExchange'

/** Exchanges a provider's token for a session, or opens the screen where the user enters what is missing. */
export const ThirdPartyLoadingScreen = withBackground((props: ScreenProps<typeof SCREEN_3P_LOADING>) => {
  const {navigation} = props
  const provider = props.route.params.thirdPartyNameParam
  const texts = useLoadingScreenText(provider)
  const {failures, isBusy, attempt} = useExchange(props)
  useScreenName(SCREEN_3P_LOADING)
  useDisabledBackButton(isBusy)

  if (isBusy) {
    return (
      <View style={styles.waiting}>
        <Text textStyle="body20" style={styles.message} testID="Loading Message">
          {texts.loadingMessage}
        </Text>
        <Loader containerStyle={styles.loader} loaderStyle={styles.ring} />
      </View>
    )
  }
  const canTryAgain = failures === 1
  return (
    <FailurePanel heading={texts.authenticationFailed} message={canTryAgain ? texts.authenticationFailedRetryMessage : texts.authenticationFailedMessage}>
      {canTryAgain ? (
        <LargeButton
          title={texts.tryAgain}
          onPress={attempt}
          textStyle={styles.dark}
          renderLeftIcon={() => <ProviderLogo provider={provider} />}
          iconStyle={styles.logo}
          style={authStyles.whiteButton}
          hint={texts.tryAgainAccessibilityHint}
          testID="Try Again Button"
        />
      ) : (
        <LargeButton
          title={texts.returnToLogIn}
          onPress={() => resetToSignInOptions(navigation)}
          hint={texts.returnToLogInAccessibilityHint}
          testID="Try Again Button"
        />
      )}
    </FailurePanel>
  )
})

function useExchange({navigation, route: {params}}: ScreenProps<typeof SCREEN_3P_LOADING>) {
  const {thirdPartyNameParam, providerTokenParam, fullNameParam, emailFromProviderParam} = params
  const dispatch = useAppDispatch()
  const isLinkingEnabled = useLinkingEnabled()
  const {setEmail} = useContext(SignUpContext)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const [isBusy, setIsBusy] = useState(true)
  const [failures, setFailures] = useState(0)
  const attempts = useRef(latestOnly()).current

  const enter = async ({email, user, code}: FederatedTokenSignInResult) => {
    if (!code) throw new Error('No federatedTokenSignIn.code for EXISTING_USER')
    const result = await dispatch(signIn({username: email ?? '', customerId: user ?? undefined, code, thirdPartyNameParam}))
    if ('error' in result) throw new Error(result.error)
    const properties = {screen_name: SCREEN_AUTH_SIGNIN_OPTIONS, email_address: emailFromProviderParam, login_method: thirdPartyNameParam}
    trackEvent(EVENTS.LOGIN_AUTH_SUCCESS, properties)
    navigateToNextScreen()
  }

  const handleResult = async (response?: FederatedTokenSignInResult) => {
    switch (response?.status) {
      case TokenSwapStatus.EXISTING_USER:
        return enter(response)
      case TokenSwapStatus.EMAIL_ALREADY_EXISTS:
        return dispatch(leadToExistingAccount({navigation, response, params, isLinkingEnabled, setEmail}))
      case TokenSwapStatus.NEW_USER:
        trace('handleToken:: NEW_USER')
        setEmail(response.email ?? '')
        return resetToSignInOptions(navigation, {top: {name: SCREEN_3P_CONFIRM, params: {thirdPartyNameParam, providerTokenParam, fullNameParam}}})
      default:
        throw new Error('Invalid Token')
    }
  }

  /** Only the latest attempt counts; results of older ones are ignored. */
  const attempt = async () => {
    const isNewest = attempts.begin()
    setIsBusy(true)
    trace(`handleSwapAndFlow:: start: ${thirdPartyNameParam}`)
    try {
      const exchange = exchangeToken({params})
      signOutOfProvider(thirdPartyNameParam)
      const response = await exchange
      if (isNewest()) await handleResult(response)
    } catch (failure) {
      if (!isNewest()) return
      error('handleError:: received error', {error: (failure as Error).message})
      await signOut(dispatch)
      trace(failures === 0 ? 'handleError:: retry' : 'handleError:: return to login')
      setFailures(failures + 1)
      setIsBusy(false)
    }
  }

  const startOnMount = useEffectEvent(attempt)
  useEffect(() => {
    void startOnMount()
    return attempts.end
  }, [attempts])
  return {failures, isBusy, attempt}
}

const styles = StyleSheet.create({
  waiting: {flex: 1, justifyContent: 'center', paddingHorizontal: 20, gap: 32},
  message: {textAlign: 'center'},
  loader: {flexGrow: 0, flexShrink: 0, flexBasis: 100, backgroundColor: colors.Transparent},
  ring: {width: 100, height: 100},
  dark: {color: colors.Black},
  logo: {marginRight: 8},
})
