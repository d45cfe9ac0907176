import {useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Exit} from '#/design/icons/app/Exit'
import {getScaleOfWholeWords} from '#/design/measure'
import {HTML} from '#/design/primitives/HTML'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {ScreenModal} from '#/design/ScreenModal'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

type ConfirmationModalProps = {
  /** HTML. */
  text?: string
  buttonText?: string
  textStyle?: TextStyleName
  onConfirm?: () => void
  onClose?: () => void
}

const Cross = () => <Exit color={colors.ModalDarkText} width={30} height={30} />
const BESIDE_CARD = 20
const nothing = () => undefined

/** A question with one answer; the cross means no. */
export function ConfirmationModal({
  text = 'Are you sure?',
  buttonText = 'Confirm',
  textStyle = 'modalHeader28',
  onConfirm = nothing,
  onClose = nothing,
}: ConfirmationModalProps) {
  const {width} = useWindowDimensions()
  const questionWidth = 0.8 * (width - 2 * BESIDE_CARD)
  const [isVisible, setIsVisible] = useState(true)
  const hideAfter = (answer: () => void) => () => {
    answer()
    setIsVisible(false)
  }
  return (
    <ScreenModal transparent visible={isVisible} onRequestClose={hideAfter(onClose)} aria-label={buttonText}>
      <View style={styles.backdrop}>
        <View style={styles.card}>
          <TouchableIcon
            IconComponent={Cross}
            onPress={hideAfter(onClose)}
            accessible
            accessibilityLabel="Close confirmation"
            accessibilityRole={AccessibilityRole.BUTTON}
            containerStyle={styles.close}
            testID="Close Confirmation"
          />
          <View style={[styles.question, {width: questionWidth}]}>
            <HTML
              html={text}
              textStyle={textStyle}
              centerText
              maxFontSizeMultiplier={getScaleOfWholeWords({text, width: questionWidth, fontStyle: textStyle})}
            />
          </View>
          <ButtonFilled
            title={buttonText}
            onPress={hideAfter(onConfirm)}
            accessible
            accessibilityLabel={buttonText}
            style={styles.button}
            testID={buttonText}
          />
        </View>
      </View>
    </ScreenModal>
  )
}

const styles = StyleSheet.create({
  backdrop: {flex: 1, justifyContent: 'center', borderRadius: 4, backgroundColor: colors.Black40},
  card: {
    alignItems: 'center',
    marginHorizontal: BESIDE_CARD,
    paddingVertical: 64,
    paddingHorizontal: 40,
    borderWidth: 1,
    borderColor: colors.Black,
    borderRadius: 4,
    backgroundColor: colors.ModalBackground,
  },
  close: {position: 'absolute', top: 24, right: 24, width: 30, height: 30},
  question: {marginTop: 5, marginBottom: 24},
  button: {width: 200},
})
