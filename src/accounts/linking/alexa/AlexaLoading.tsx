import {useEffect, useEffectEvent} from 'react'
import {StyleSheet, View} from 'react-native'
import {error} from '#/core/logger/logger'
import {alexaAuthorization} from '#/data/api/rest'
import {type SCREEN_ALEXA_LOADING, SCREEN_APP, type ScreenProps} from '#/data/screens'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {Loader} from '#/design/primitives/Loader'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {withBackground} from '#/design/widgets/withBackground'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {answerAssistant, getAlexaErrorURL, getAlexaSuccessURL, useAlexaLoadingText} from './alexaLink'

/** Fetches an authorization code and redirects to the assistant with it, or with an error: exactly once. */
export const AlexaLoading = withBackground(({navigation, route: {params}}: ScreenProps<typeof SCREEN_ALEXA_LOADING>) => {
  const {line1, line2} = useAlexaLoadingText()
  useDisabledBackButton(true)

  const redirect = useEffectEvent((response: Awaited<ReturnType<typeof alexaAuthorization>>) => {
    const authCode = response?.authCode
    if (!authCode) error('[Alexa] Linking Error')
    answerAssistant(authCode ? getAlexaSuccessURL({...params, authCode}) : getAlexaErrorURL(params))
    navigation.popTo(SCREEN_APP)
  })
  const authorize = useEffectEvent(() => alexaAuthorization(params))
  useEffect(() => ifStillMounted(authorize(), response => redirect(response)), [])

  return (
    <View style={styles.screen}>
      <Text textStyle="body20" testID="link-line-1">
        {line1}
      </Text>
      <Text textStyle="body20" testID="link-line-2">
        {line2}
      </Text>
      <View testID="loader" style={styles.box}>
        <Loader containerStyle={styles.loader} loaderStyle={styles.ring} />
      </View>
    </View>
  )
})

const styles = StyleSheet.create({
  box: {height: 168, width: 120},
  screen: {flex: 1, alignItems: 'center', paddingTop: 240},
  loader: {flexGrow: 0, flexShrink: 0, flexBasis: 120, marginTop: 48, backgroundColor: colors.Transparent},
  ring: {width: 120, height: 120},
})
