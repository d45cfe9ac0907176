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

const CloseIcon = () => <Exit color={colors.ModalDarkText} width={30} height={30} />
const SCREEN_MARGIN = 20
const noop = () => undefined

/** A confirmation with a single button. Closing it means "no". */
export function ConfirmationModal({
  text = 'Are you sure?',
  buttonText = 'Confirm',
  textStyle = 'modalHeader28',
  onConfirm = noop,
  onClose = noop,
}: ConfirmationModalProps) {
  const {width} = useWindowDimensions()
  const questionWidth = 0.8 * (width - 2 * SCREEN_MARGIN)
  const [isVisible, setIsVisible] = useState(true)
  const hideAfter = (callback: () => void) => () => {
    callback()
    setIsVisible(false)
  }
  return (
    <ScreenModal transparent visible={isVisible} onRequestClose={hideAfter(onClose)} aria-label={buttonText}>
      <View style={styles.backdrop}>
        <View style={styles.card}>
          <TouchableIcon
            IconComponent={CloseIcon}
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
    marginHorizontal: SCREEN_MARGIN,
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
