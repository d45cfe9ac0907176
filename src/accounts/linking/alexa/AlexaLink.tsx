import {ScrollView, StyleSheet, View} from 'react-native'
import {SafeAreaView} from 'react-native-safe-area-context'
import {type SCREEN_ALEXA_LINK, SCREEN_ALEXA_LOADING, type ScreenProps} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {screenEdges} from '#/design/form/screenEdges'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {PageLink} from '../../PageLink'
import {answerAssistant, getAlexaErrorURL, useAlexaLinkText} from './alexaLink'

/** OAuth consent screen: may the voice assistant use this account? */
export function AlexaLink({navigation, route: {params}}: ScreenProps<typeof SCREEN_ALEXA_LINK>) {
  const texts = useAlexaLinkText()
  const [beforeLink, afterLink] = texts.legal.split('{link}')
  const cancel = () => {
    answerAssistant(getAlexaErrorURL(params))
    navigation.goBack()
  }
  return (
    <SafeAreaView edges={screenEdges} style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        <Text textStyle="heading28" accessibilityRole={AccessibilityRole.HEADER}>
          {texts.header}
        </Text>
        <Text textStyle="body16" style={styles.subHeader}>
          {texts.sub_header}
        </Text>
        <Permission heading={texts.data_header} body={texts.data_body} />
        <Permission heading={texts.activity_header} body={texts.activity_body} />
        <Permission heading={texts.actions_header} body={texts.actions_body} />
        <Text textStyle="body10" style={styles.legal}>
          {beforeLink}
          <PageLink title={texts.privacy_link} path="app-privacy-policy" textStyle="body10" />
          {afterLink}
        </Text>
        <LargeButton
          title={texts.confirm_button}
          onPress={() => navigation.navigate(SCREEN_ALEXA_LOADING, params)}
          hint={texts.confirm_accessibility_hint}
          testID="alexa-link-confirm"
        />
        <LargeButton
          isOutlined
          title={texts.cancel_button}
          onPress={cancel}
          style={styles.cancel}
          hint={texts.cancel_accessibility_hint}
          testID="alexa-link-cancel"
        />
      </ScrollView>
    </SafeAreaView>
  )
}

const Permission = ({heading, body}: {heading: string; body: string}) => (
  <View style={styles.permission}>
    <Text textStyle="heading16">{heading}</Text>
    <Text textStyle="body14">{body}</Text>
  </View>
)

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  content: {width: '100%', maxWidth: 480, alignSelf: 'center', padding: 20, paddingTop: 40},
  subHeader: {marginTop: 12, marginBottom: 20},
  permission: {gap: 8, paddingVertical: 20, borderTopWidth: 1, borderTopColor: colors.Divider},
  legal: {marginBottom: 24, paddingTop: 20, borderTopWidth: 1, borderTopColor: colors.Divider},
  cancel: {marginTop: 16},
})
