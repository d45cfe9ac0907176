import {AccountLinkSuccessScreen} from '#/accounts/linking/AccountLinkSuccessScreen'
import {LoggedInSuccessThirdPartyScreen} from '#/accounts/linking/LoggedInSuccessThirdPartyScreen'
import {ReturnToLoginScreen} from '#/accounts/linking/ReturnToLoginScreen'
import {ExistingAccountFoundScreen} from '#/accounts/signin/ExistingAccountFoundScreen'
import {ExistingAccountWithLogin} from '#/accounts/signin/ExistingAccountWithLogin'
import {SignInEmailScreen} from '#/accounts/signin/SignInEmailScreen'
import {SignInOptionsScreen} from '#/accounts/signin/SignInOptionsScreen'
import {SignInScreen} from '#/accounts/signin/SignInScreen'
import {ThirdPartyConfirm} from '#/accounts/signin/ThirdPartyConfirm'
import {ThirdPartyLandingScreen} from '#/accounts/signin/ThirdPartyLandingScreen'
import {ThirdPartyLoadingScreen} from '#/accounts/signin/ThirdPartyLoadingScreen'
import {BrowseByPopularity} from '#/accounts/signup/BrowseByPopularity'
import {EmailScreen} from '#/accounts/signup/EmailScreen'
import {NameScreen} from '#/accounts/signup/NameScreen'
import {OptionalInfoScreen} from '#/accounts/signup/OptionalInfoScreen'
import {SignUpProvider} from '#/accounts/signup/SignUpProvider'
import {useSignedOutCarPlay} from '#/car/carplay/connection'
import {useFirstScreen} from '#/core/hooks/firstScreen'
import {
  SCREEN_3P_ACCOUNT_LINK_SUCCESS,
  SCREEN_3P_CONFIRM,
  SCREEN_3P_EXISTING_ACCOUNT,
  SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN,
  SCREEN_3P_LOADING,
  SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY,
  SCREEN_3P_RETURN_TO_LOGIN,
  SCREEN_AUTH_LANDING,
  SCREEN_AUTH_SIGNIN,
  SCREEN_AUTH_SIGNIN_EMAIL,
  SCREEN_AUTH_SIGNIN_OPTIONS,
  SCREEN_AUTH_SIGNUP,
  SCREEN_SIGNUP_BROWSE_BY_POPULARITY,
  SCREEN_SIGNUP_EMAIL,
  SCREEN_SIGNUP_NAME,
  SCREEN_SIGNUP_OPTIONAL_INFO,
} from '#/data/screens'
import {withBackground} from '#/design/widgets/withBackground'
import {phone} from '#/platform/phone/phone'
import {NativeStack} from './NativeStack'

const screenOptions = {contentStyle: {backgroundColor: 'transparent'}, gestureEnabled: false} as const

/** The sign-up flow with an e-mail address. */
const SignUpNavigator = withBackground(() => (
  <NativeStack.Navigator initialRouteName={SCREEN_SIGNUP_NAME} screenOptions={{...screenOptions, animation: phone.os === 'android' ? 'fade' : 'none'}}>
    <NativeStack.Screen name={SCREEN_SIGNUP_EMAIL} component={EmailScreen} />
    <NativeStack.Screen name={SCREEN_SIGNUP_NAME} component={NameScreen} />
    <NativeStack.Screen name={SCREEN_SIGNUP_OPTIONAL_INFO} component={OptionalInfoScreen} />
    <NativeStack.Screen name={SCREEN_SIGNUP_BROWSE_BY_POPULARITY} component={BrowseByPopularity} />
  </NativeStack.Navigator>
))

export function AuthNavigator() {
  useSignedOutCarPlay()
  useFirstScreen(true)
  return (
    <SignUpProvider>
      <NativeStack.Navigator initialRouteName={SCREEN_AUTH_LANDING} screenOptions={screenOptions}>
        <NativeStack.Screen name={SCREEN_AUTH_LANDING} component={ThirdPartyLandingScreen} />
        {/* `getComponent` delays evaluating these modules until the screen is opened. */}
        <NativeStack.Screen name={SCREEN_AUTH_SIGNIN_OPTIONS} getComponent={() => SignInOptionsScreen} />
        <NativeStack.Screen name={SCREEN_AUTH_SIGNIN_EMAIL} getComponent={() => SignInEmailScreen} />
        <NativeStack.Screen name={SCREEN_AUTH_SIGNIN} getComponent={() => SignInScreen} />
        <NativeStack.Screen name={SCREEN_AUTH_SIGNUP} getComponent={() => SignUpNavigator} />
        <NativeStack.Screen name={SCREEN_3P_LOADING} getComponent={() => ThirdPartyLoadingScreen} />
        <NativeStack.Screen name={SCREEN_3P_CONFIRM} getComponent={() => ThirdPartyConfirm} />
        <NativeStack.Screen name={SCREEN_3P_EXISTING_ACCOUNT} getComponent={() => ExistingAccountFoundScreen} />
        <NativeStack.Screen name={SCREEN_3P_EXISTING_ACCOUNT_WITH_LOGIN} getComponent={() => ExistingAccountWithLogin} />
        <NativeStack.Screen name={SCREEN_3P_RETURN_TO_LOGIN} getComponent={() => ReturnToLoginScreen} />
        <NativeStack.Screen name={SCREEN_3P_ACCOUNT_LINK_SUCCESS} getComponent={() => AccountLinkSuccessScreen} />
        <NativeStack.Screen name={SCREEN_3P_LOGGED_IN_SUCCESS_THIRD_PARTY} getComponent={() => LoggedInSuccessThirdPartyScreen} />
        <NativeStack.Screen name={SCREEN_SIGNUP_OPTIONAL_INFO} getComponent={() => OptionalInfoScreen} />
        <NativeStack.Screen name={SCREEN_SIGNUP_BROWSE_BY_POPULARITY} getComponent={() => BrowseByPopularity} />
      </NativeStack.Navigator>
    </SignUpProvider>
  )
}
