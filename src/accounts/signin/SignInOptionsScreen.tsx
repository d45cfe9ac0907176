import {useContext, useEffect, useEffectEvent, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import type {LastLoginMessage} from '#/accounts/session/lastLogin'
import {EMAIL, THIRD_PARTY_AMAZON, THIRD_PARTY_APPLE, THIRD_PARTY_GOOGLE, type ThirdPartyName, useThirdPartyEnabled} from '#/accounts/session/onboardingTexts'
import {logInWith, type ProviderAccount} from '#/accounts/session/providers'
import {LAST_LOGIN_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvents} from '#/data/analytics/track'
import type {ScreenProps} from '#/data/screens'
import {SCREEN_3P_LOADING, SCREEN_AUTH_SIGNIN_EMAIL, SCREEN_AUTH_SIGNIN_OPTIONS} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setShowTokenRefreshFailedMessage} from '#/data/store/slices/startup'
import {alexaSigninAlert} from '#/design/alerts'
import {ButtonFilled} from '#/design/ButtonFilled'
import {FormScreen} from '#/design/form/FormScreen'
import {ProviderLogo} from '#/design/logos/ProviderLogo'
import {Text} from '#/design/Text'
import {authStyles} from '#/design/tokens/authStyles'
import {colors} from '#/design/tokens/colors'
import {withBackground} from '#/design/widgets/withBackground'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {DEEPLINK_ROUTES} from '#/navigation/links/table'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {SignUpContext} from '../signup/contexts'
import {EmailLogo} from './EmailLogo'
import {SignInHeading} from './SignInHeading'

type Method = LastLoginMessage['type']

const METHODS: Method[] = [THIRD_PARTY_AMAZON, THIRD_PARTY_GOOGLE, THIRD_PARTY_APPLE, EMAIL]

/** Debounce: if the user picks two accounts quickly, only the last one counts. */
const DEBOUNCE_MS = 500

/** The method used last time comes first. */
const getButtonOrder = (last?: Method) => (last && METHODS.includes(last) ? [last, ...METHODS.filter(method => method !== last)] : METHODS)

export const SignInOptionsScreen = withBackground(SignInOptions)

function SignInOptions({navigation, route}: ScreenProps<typeof SCREEN_AUTH_SIGNIN_OPTIONS>) {
  const dispatch = useAppDispatch()
  const hasSessionEnded = useAppSelector(state => state.startup.showTokenRefreshFailedMessage)
  const {amazonSignInEnabled, googleSignInEnabled, appleSignInEnabled} = useThirdPartyEnabled()
  const isEnabled = {
    [THIRD_PARTY_AMAZON]: amazonSignInEnabled,
    [THIRD_PARTY_GOOGLE]: googleSignInEnabled,
    [THIRD_PARTY_APPLE]: appleSignInEnabled,
    [EMAIL]: true,
  }
  const lastLogin = useLastLogin(route.params)
  useCurrentScreen(SCREEN_AUTH_SIGNIN_OPTIONS)

  const isLinkingAlexa = useContext(DeeplinkContext).route === DEEPLINK_ROUTES.ALEXA
  useEffect(() => {
    if (isLinkingAlexa) alexaSigninAlert()
  }, [isLinkingAlexa])

  const choose = (method: Method) => {
    trackEvents([
      {eventName: EVENTS.ITEM_SELECTED, props: {object_label: `Continue with ${method}`, object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON}},
      {eventName: EVENTS.LOGIN_OPTION_SELECTED, props: {login_method: method, screen_name: SCREEN_AUTH_SIGNIN_OPTIONS}},
    ])
    if (method === EMAIL) return navigation.navigate(SCREEN_AUTH_SIGNIN_EMAIL)
    dispatch(setShowTokenRefreshFailedMessage(false))
    void logInWith(method).then(account => account && openLoadingScreen(method, account))
  }

  const timeout = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timeout.current), [])
  const openLoadingScreen = (thirdPartyNameParam: ThirdPartyName, {token, name, email}: ProviderAccount) => {
    clearTimeout(timeout.current)
    const params = {providerTokenParam: token, thirdPartyNameParam, fullNameParam: name, emailFromProviderParam: email}
    timeout.current = setTimeout(() => navigation.reset({index: 0, routes: [{name: SCREEN_3P_LOADING, params}]}), DEBOUNCE_MS)
  }

  return (
    <FormScreen onBack={() => navigation.pop()}>
      <SignInHeading showTokenRefreshFailedMessage={hasSessionEnded} />
      {getButtonOrder(lastLogin?.type)
        .filter(method => isEnabled[method])
        .map((method, index) => {
          const isLastLogin = method === lastLogin?.type
          return (
            <View key={method} style={index === 0 && styles.first}>
              <ButtonFilled
                title={`Continue with ${method}`}
                onPress={() => choose(method)}
                buttonTextStyle="buttonLarge"
                textStyle={styles.title}
                renderLeftIcon={() => (method === EMAIL ? <EmailLogo /> : <ProviderLogo provider={method} />)}
                iconStyle={styles.logo}
                style={[authStyles.whiteButton, isLastLogin ? styles.aboveHint : styles.button]}
                accessible
                accessibilityLabel={`Sign In ${method}`}
                accessibilityHint={`Sign In ${method}`}
                testID={`sign-in-button-${method === EMAIL ? 'Login' : '3P-Login'}-${method}`}
              />
              {isLastLogin && (
                <Text textStyle="linkProviderSubText" style={styles.hint} numberOfLines={1} adjustsFontSizeToFit testID="login-hint">
                  {lastLogin.message}
                </Text>
              )}
            </View>
          )
        })}
    </FormScreen>
  )
}

/** Read only on mount, so that the buttons do not change their order while the user looks at them. */
function useLastLogin(params?: {shouldSetLoginEmailPlaceholder?: boolean}) {
  const {setEmail} = useContext(SignUpContext)
  const [lastLogin, setLastLogin] = useState<LastLoginMessage | null>(null)

  const applyLastLogin = useEffectEvent((stored: LastLoginMessage | null) => {
    setLastLogin(stored)
    if (params?.shouldSetLoginEmailPlaceholder && stored?.type === EMAIL && stored.email) setEmail(stored.email)
  })
  useEffect(() => {
    void getAsyncStorageItem<LastLoginMessage>(LAST_LOGIN_KEY).then(stored => applyLastLogin(stored))
  }, [])
  return lastLogin
}

const styles = StyleSheet.create({
  first: {marginTop: 44},
  button: {marginBottom: 16},
  aboveHint: {marginBottom: 4},
  title: {color: colors.Black},
  logo: {marginRight: 8},
  hint: {marginBottom: 16, color: colors.LightBlue},
})
