import type {ComponentType} from 'react'
import {StyleSheet, View} from 'react-native'
import {ATMOS_INFO_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal, setModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {AtmosInline} from '#/design/icons/app/AtmosInline'
import {Headphones} from '#/design/icons/app/Headphones'
import {PlayIcon} from '#/design/icons/app/PlayIcon'
import {SearchIcon} from '#/design/icons/app/SearchIcon'
import {HTML} from '#/design/primitives/HTML'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {InfoSheet} from './InfoSheet'

/** Opens an explanation of Dolby Atmos. */
export const showAtmosInfo = () => setModal(ATMOS_INFO_MODAL_KEY, {renderChild: () => <AtmosInfo />})

export function AtmosInfo() {
  const dispatch = useAppDispatch()
  const texts = useAppSelector(state => state.config.atmos_info_modal)
  return (
    <InfoSheet name="Dolby Atmos" closeLabel="Hide the atmos info Page" onClose={() => dispatch(removeModal(ATMOS_INFO_MODAL_KEY))}>
      <View style={styles.title}>
        <AtmosInline />
        <Text textStyle="bodyMuted16" style={styles.subtitle}>
          {texts.subtitle}
        </Text>
      </View>
      <Heading text={texts.section_1_header} />
      <Text textStyle="bodyMuted16">{texts.section_1_text}</Text>
      <Heading text={texts.section_2_header} />
      <Step title="Step 1" Icon={Headphones} text={texts.section_2_step_1} />
      <Step title="Step 2" Icon={SearchIcon} text={texts.section_2_step_2} />
      <Step title="Step 3" Icon={PlayIcon} text={texts.section_2_step_3} />
    </InfoSheet>
  )
}

const Heading = ({text}: {text?: string}) => (
  <Text textStyle="heading20" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER}>
    {text}
  </Text>
)

const Step = ({title, Icon, text}: {title: string; Icon: ComponentType; text?: string}) => (
  <View style={styles.step}>
    <View style={styles.badge}>
      <Icon />
    </View>
    <View style={styles.words}>
      <Text textStyle="heading16White">{title}</Text>
      <HTML html={text} textStyle="bodyMuted16" />
    </View>
  </View>
)

const styles = StyleSheet.create({
  title: {alignItems: 'center', gap: 12, marginTop: 12},
  subtitle: {textAlign: 'center'},
  heading: {marginTop: 32, marginBottom: 8},
  step: {flexDirection: 'row', gap: 16, marginTop: 16},
  badge: {width: 56, height: 56, alignItems: 'center', justifyContent: 'center', borderRadius: 28, backgroundColor: colors.SecondaryBackground},
  words: {flex: 1, gap: 4},
})
