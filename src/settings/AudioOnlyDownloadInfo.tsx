import {StyleSheet} from 'react-native'
import {InfoSheet} from '#/catalogue/InfoSheet'
import {audioOnlyDownloadModal} from '#/core/config/texts'
import {AUDIO_ONLY_DOWNLOAD_INFO_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {Divider} from './rows/Divider'

export function AudioOnlyDownloadInfo() {
  const dispatch = useAppDispatch()
  const configured = useAppSelector(state => state.config.audio_only_download_modal)
  const {title, section_1_text, section_2_text} = {...audioOnlyDownloadModal, ...configured}
  const close = () => dispatch(removeModal(AUDIO_ONLY_DOWNLOAD_INFO_MODAL_KEY))
  return (
    <InfoSheet name={title} closeLabel="Hide the Audio Only Download info Page" onClose={close}>
      <Text textStyle="heading28" accessibilityRole={AccessibilityRole.HEADER}>
        {title}
      </Text>
      <Text textStyle="body16" style={styles.text}>
        {section_1_text}
      </Text>
      <Text textStyle="body16" style={styles.text}>
        {section_2_text}
      </Text>
      <Divider />
    </InfoSheet>
  )
}

const styles = StyleSheet.create({text: {marginTop: 16}})
