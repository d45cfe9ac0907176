import {SignInEmailScreen} from '#/accounts/signin/SignInEmailScreen'
import {SignInOptionsScreen} from '#/accounts/signin/SignInOptionsScreen'
import {SignInScreen} from '#/accounts/signin/SignInScreen'
import {ThirdPartyLandingScreen} from '#/accounts/signin/ThirdPartyLandingScreen'
import {EmailScreen} from '#/accounts/signup/EmailScreen'
import {NameScreen} from '#/accounts/signup/NameScreen'
import {OptionalInfoScreen} from '#/accounts/signup/OptionalInfoScreen'
import {SignUpProvider} from '#/accounts/signup/SignUpProvider'
import {withBackground} from '#/design/widgets/withBackground'
import {
  SCREEN_AUTH_LANDING,
  SCREEN_AUTH_SIGNIN,
  SCREEN_AUTH_SIGNIN_EMAIL,
  SCREEN_AUTH_SIGNIN_OPTIONS,
  SCREEN_AUTH_SIGNUP,
  SCREEN_SIGNUP_EMAIL,
  SCREEN_SIGNUP_NAME,
  SCREEN_SIGNUP_OPTIONAL_INFO,
} from '#/navigation/screens'
import {phone} from '#/platform/phone/phone'
import {NativeStack} from './NativeStack'

const screenOptions = {headerShown: false, contentStyle: {backgroundColor: 'transparent'}, gestureEnabled: false} as const

/** The steps of signing up with an e-mail address. */
const SignUpNavigator = withBackground(() => (
  <NativeStack.Navigator initialRouteName={SCREEN_SIGNUP_NAME} screenOptions={{...screenOptions, animation: phone.os === 'android' ? 'fade' : 'none'}}>
    <NativeStack.Screen name={SCREEN_SIGNUP_EMAIL} component={EmailScreen} />
    <NativeStack.Screen name={SCREEN_SIGNUP_NAME} component={NameScreen} />
    <NativeStack.Screen name={SCREEN_SIGNUP_OPTIONAL_INFO} component={OptionalInfoScreen} />
  </NativeStack.Navigator>
))

export const AuthNavigator = () => (
  <SignUpProvider>
    <NativeStack.Navigator initialRouteName={SCREEN_AUTH_LANDING} screenOptions={screenOptions}>
      <NativeStack.Screen name={SCREEN_AUTH_LANDING} component={ThirdPartyLandingScreen} />
      <NativeStack.Screen name={SCREEN_AUTH_SIGNIN_OPTIONS} component={SignInOptionsScreen} />
      <NativeStack.Screen name={SCREEN_AUTH_SIGNIN_EMAIL} component={SignInEmailScreen} />
      <NativeStack.Screen name={SCREEN_AUTH_SIGNIN} component={SignInScreen} />
      <NativeStack.Screen name={SCREEN_AUTH_SIGNUP} component={SignUpNavigator} />
      <NativeStack.Screen name={SCREEN_SIGNUP_OPTIONAL_INFO} component={OptionalInfoScreen} />
    </NativeStack.Navigator>
  </SignUpProvider>
)
