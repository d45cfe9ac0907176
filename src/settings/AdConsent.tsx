import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {SCREEN_SETTINGS_AD_CONSENT} from '#/data/screens'
import {updateSettings} from '#/data/settings/settingsStore'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {HTML} from '#/design/primitives/HTML'
import {Text} from '#/design/Text'
import {RadioButtonGroupWithSubmit} from '#/design/widgets/RadioButtonGroupWithSubmit'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {Divider} from './rows/Divider'
import {SettingsPage} from './SettingsPage'

const Heading = ({text}: {text?: string}) => (
  <Text textStyle="heading28" accessibilityRole={AccessibilityRole.HEADER}>
    {text}
  </Text>
)

/** Lets the user opt out of personalized ads. */
export function AdConsent() {
  const dispatch = useAppDispatch()
  const {goBack} = useBrimolaNavigation()
  const texts = useAppSelector(state => state.config.ad_consent)
  const adOptOut = useAppSelector(state => state.settings.settings.adOptOut ?? false)
  // Unmounts the radio buttons when the user leaves, so that each visit starts from the stored choice.
  const isShown = useAppSelector(state => state.screen.currentScreen === SCREEN_SETTINGS_AD_CONSENT)
  const [hasFeedback, setHasFeedback] = useState(false)
  useCurrentScreen(SCREEN_SETTINGS_AD_CONSENT)

  const back = () => {
    setHasFeedback(false)
    goBack()
  }
  return (
    <SettingsPage back={back} backLabel="Back button">
      <Heading text={texts.title} />
      <Text textStyle="body16" style={styles.text}>
        {texts.section_1_body}
      </Text>
      <Divider />
      {isShown && (
        <RadioButtonGroupWithSubmit
          title={texts.optInOutBlock_title ?? ''}
          options={[
            {label: texts.optInOutBlock_button_1 ?? '', value: false},
            {label: texts.optInOutBlock_button_2 ?? '', value: true},
          ]}
          initialOption={adOptOut}
          buttonText={texts.optInOutBlock_submit_button ?? ''}
          onSubmit={choice => void dispatch(updateSettings({settingsToUpdate: {adOptOut: choice}, shouldNetworkUpdate: true}))}
          feedbackText={texts.feedback_message ?? ''}
          feedbackMessageVisible={hasFeedback}
          setFeedbackMessageVisible={setHasFeedback}
        />
      )}
      <Divider />
      <Heading text={texts.section_2_title} />
      <View style={styles.text}>
        <HTML html={texts.section_2_body} textStyle="body16" />
      </View>
    </SettingsPage>
  )
}

const styles = StyleSheet.create({text: {marginTop: 12}})
