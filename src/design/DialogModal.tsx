import {Pressable, ScrollView, type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle} from 'react-native'
import {htmlToText} from '#/core/text'
import {useModalBack} from '#/data/modal/ModalContext'
import {phone} from '#/platform/phone/phone'
import {useFocusWhenShown} from './accessibility/useFocusWhenShown'
import {AccessibilityRole, ImportantForAccessibility} from './accessibility/vocabulary'
import {ButtonFilled} from './ButtonFilled'
import {ToolbarExit} from './icons/app/Exit'
import {getScaleOfWholeWords} from './measure'
import {HTML} from './primitives/HTML'
import {Spinner} from './primitives/Spinner'
import {TouchableIcon} from './primitives/TouchableIcon'
import {Text, type TextProps} from './Text'
import {colors} from './tokens/colors'
import {MAX_FONT_SCALE} from './tokens/fonts'

export type DialogButton = {
  text: string
  onPress?: () => void
  /** Replaces the default button style. */
  style?: StyleProp<ViewStyle>
  testID?: string
  /** Hides the button. */
  disabled?: boolean
}

type DialogModalProps = {
  /** Called when the user presses the close icon or the backdrop. Without it, neither closes the dialog. */
  onClose?: () => void
  buttons?: DialogButton[]
  header?: string
  body?: string
  useHtml?: boolean
  showSpinner?: boolean
  disableButtons?: boolean
  testIdSuffix?: string
  /** Applied to the backdrop. */
  styleOverride?: StyleProp<ViewStyle>
  closeOnBackgroundClick?: boolean
}

// Screen readers and the keyboard skip these two views and reach only their children.
const notAccessible = {accessible: false, importantForAccessibility: ImportantForAccessibility.NO, tabIndex: -1} as const

export function DialogModal({
  onClose,
  buttons = [],
  header = 'missing header',
  body = 'missing body',
  useHtml = false,
  showSpinner = false,
  disableButtons = false,
  testIdSuffix = 'default',
  styleOverride,
  closeOnBackgroundClick = true,
}: DialogModalProps) {
  const card = useFocusWhenShown()
  const {width} = useWindowDimensions()
  // Without `onClose` the back key does nothing: the user has to press a button.
  useModalBack(() => !disableButtons && onClose?.())
  const pressBackdrop = () => closeOnBackgroundClick && !disableButtons && onClose?.()

  return (
    <Pressable {...notAccessible} accessibilityViewIsModal onPress={pressBackdrop} style={[styles.backdrop, styleOverride]}>
      <Pressable {...notAccessible} ref={card} role="dialog" aria-modal aria-label={header} onPress={() => {}} style={styles.card}>
        <View style={styles.closeRow}>
          {onClose && (
            <TouchableIcon
              IconComponent={ToolbarExit}
              iconColor={colors.ModalDarkText}
              containerStyle={styles.close}
              onPress={onClose}
              disabled={disableButtons}
              accessible
              accessibilityLabel="Close modal"
              accessibilityRole={AccessibilityRole.BUTTON}
              testID={`modal-close-button-${testIdSuffix}`}
            />
          )}
        </View>
        <ScrollView style={styles.scroll} contentContainerStyle={[styles.content, phone.fontScale() > 1 && styles.roomy]}>
          <SystemSizedText
            // A larger header would leave no room for the body.
            maxFontSizeMultiplier={Math.min(MAX_FONT_SCALE, getScaleOfWholeWords({text: header, width: width * 0.9 - 2 * ROOMY, fontStyle: 'modalHeader28'}))}
            textStyle="modalHeader28"
            accessibilityLabel={header}
            accessibilityRole={AccessibilityRole.HEADER}
            testID={`modal-header-${testIdSuffix}`}
          >
            {header}
          </SystemSizedText>
          <View style={styles.body}>
            {showSpinner && <Spinner spinnerStyle={styles.spinner} />}
            {useHtml ? (
              <View accessibilityLabel={htmlToText(body)} testID={`modal-body-html-${testIdSuffix}`}>
                <HTML html={body} textStyle="modalText14" centerText />
              </View>
            ) : (
              <SystemSizedText textStyle="modalText14" style={styles.text} accessibilityLabel={body} testID={`modal-body-${testIdSuffix}`}>
                {body}
              </SystemSizedText>
            )}
          </View>
        </ScrollView>
        <View style={styles.footer}>
          {buttons.map(({text, onPress, style, testID, disabled}, index) => {
            if (disabled) return null
            const isLast = index === buttons.length - 1
            return (
              <ButtonFilled
                key={text}
                title={text}
                onPress={onPress}
                disabled={disableButtons}
                style={style ?? (isLast ? styles.lastButton : styles.button)}
                hitSlop={BUTTON_SLOP}
                accessible
                accessibilityLabel={text}
                accessibilityRole={AccessibilityRole.BUTTON}
                testID={testID}
              />
            )
          })}
        </View>
      </Pressable>
    </Pressable>
  )
}

/** Scales with the system's font size without a limit and ignores its bold text setting, like the system's own dialogs. */
const SystemSizedText = (props: TextProps) => <Text maxFontSizeMultiplier={0} {...props} ignoreBoldTextFromAccessibility />

/** Style of a dialog card in the middle of the screen. */
export const dialogCard = {
  width: '90%',
  maxHeight: '90%',
  backgroundColor: colors.ModalBackground,
  borderRadius: 4,
  outlineStyle: 'solid',
  outlineWidth: 0,
} as const satisfies ViewStyle

const ROOMY = 10
const BUTTON_SLOP = {top: 8, bottom: 8, left: 0, right: 0}

const styles = StyleSheet.create({
  backdrop: {flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.Black40, cursor: 'auto'},
  // A padding in per cent is relative to the parent's width.
  card: {...dialogCard, paddingVertical: '3%', overflow: 'hidden', cursor: 'auto'},
  closeRow: {width: '100%', alignItems: 'flex-end', paddingRight: 25},
  close: {width: 24, height: 44, justifyContent: 'center'},
  // Large text on a small phone scrolls; the buttons stay visible.
  scroll: {flexGrow: 0},
  content: {alignItems: 'center', paddingHorizontal: 25, paddingBottom: 20},
  // Narrower padding, so that long words in large text don't break in the middle.
  roomy: {paddingHorizontal: ROOMY},
  body: {marginTop: 8, alignItems: 'center'},
  text: {paddingTop: 5},
  // Lies over the first line of the body.
  spinner: {position: 'absolute', top: -15, alignSelf: 'center', marginTop: 0, zIndex: 1},
  footer: {width: '100%', paddingHorizontal: 25, paddingBottom: 20},
  button: {marginBottom: 25},
  lastButton: {backgroundColor: colors.ModalBackground, borderWidth: 1, borderColor: colors.ModalDarkText},
})
