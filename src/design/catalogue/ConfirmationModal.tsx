import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Exit} from '#/design/icons/app/Exit'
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
const nothing = () => undefined

/** A question with one answer; the cross means no. */
export function ConfirmationModal({
  text = 'Are you sure?',
  buttonText = 'Confirm',
  textStyle = 'modalHeader28',
  onConfirm = nothing,
  onClose = nothing,
}: ConfirmationModalProps) {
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
          <View style={styles.question}>
            <HTML html={text} textStyle={textStyle} centerText />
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
    marginHorizontal: 20,
    paddingVertical: 64,
    paddingHorizontal: 40,
    borderWidth: 1,
    borderColor: colors.Black,
    borderRadius: 4,
    backgroundColor: colors.ModalBackground,
  },
  close: {position: 'absolute', top: 24, right: 24, width: 30, height: 30},
  question: {width: '80%', marginTop: 5, marginBottom: 24},
  button: {width: 200},
})
