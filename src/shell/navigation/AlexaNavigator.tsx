import {AlexaLink} from '#/accounts/linking/alexa/AlexaLink'
import {AlexaLoading} from '#/accounts/linking/alexa/AlexaLoading'
import {SCREEN_ALEXA_LINK, SCREEN_ALEXA_LOADING} from '#/data/screens'
import {NativeStack} from './NativeStack'

/** Links the user's account to the voice assistant. */
export const AlexaNavigator = () => (
  <NativeStack.Navigator initialRouteName={SCREEN_ALEXA_LINK} screenOptions={{animation: 'simple_push', gestureEnabled: false}}>
    <NativeStack.Screen name={SCREEN_ALEXA_LINK} component={AlexaLink} />
    <NativeStack.Screen name={SCREEN_ALEXA_LOADING} component={AlexaLoading} />
  </NativeStack.Navigator>
)
