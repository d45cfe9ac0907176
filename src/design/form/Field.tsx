import {type ComponentRef, type ReactNode, type Ref, useId} from 'react'
import {
  TextInput as PlatformTextInput,
  type TextInputProps as PlatformTextInputProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {authStyles, getInputStyle} from '#/design/tokens/authStyles'
import {useFont} from '#/design/tokens/loadFonts'
import {textStyles} from '#/design/tokens/textStyles'
import {useRevealError} from './useRevealError'

/** `true` marks the field as invalid without a message. */
export type ErrorState = boolean | string | null

type FieldProps = Omit<PlatformTextInputProps, 'onChange' | 'onChangeText' | 'placeholder' | 'style' | 'testID'> & {
  label?: string
  onChange?: (text: string) => void
  error?: ErrorState
  errorStyle?: StyleProp<TextStyle>
  /** Shown below the field while there is no error. */
  placeholder?: string
  style?: StyleProp<ViewStyle>
  testIdInput?: string
  testIdError?: string
  inputRef?: Ref<ComponentRef<typeof PlatformTextInput>>
  /** Rendered over the right end of the field. */
  children?: ReactNode
}

// The `autoComplete` names that Android and browsers know for iOS's `textContentType`.
const AUTO_COMPLETE: Partial<Record<string, PlatformTextInputProps['autoComplete']>> = {
  username: 'username',
  password: 'current-password',
  newPassword: 'new-password',
  name: 'name',
}

export function Field({
  label,
  value = '',
  onChange = () => {},
  error,
  errorStyle,
  placeholder,
  textContentType = 'none',
  accessibilityLabel = label,
  style,
  testIdInput,
  testIdError,
  inputRef,
  children,
  ...input
}: FieldProps) {
  useFont(textStyles.heading28Input.fontFamily)
  const messageId = useId()
  const hasError = Boolean(error)
  const message = hasError ? (error === true ? '' : error) : placeholder
  const viewRef = useRevealError(hasError && message)
  // React Native's types lack some of the ARIA attributes that link a message to its field.
  const ariaProps = {'aria-invalid': hasError, 'aria-describedby': message ? messageId : undefined}
  // Submitting keeps the focus: `useSubmit` hides the keyboard. React Native for Web only supports the older `blurOnSubmit`.
  const submitProps = input.onSubmitEditing && ({submitBehavior: 'submit', blurOnSubmit: false} as const)

  return (
    <View ref={viewRef} style={[authStyles.inputContainer, style]}>
      {label && <Text textStyle="formLabel">{label}</Text>}
      <View>
        <PlatformTextInput
          {...input}
          {...ariaProps}
          {...submitProps}
          ref={inputRef}
          value={value}
          onChangeText={onChange}
          textContentType={textContentType}
          autoComplete={AUTO_COMPLETE[textContentType] ?? 'off'}
          maxFontSizeMultiplier={1}
          accessibilityLabel={accessibilityLabel}
          accessibilityHint={message || undefined}
          testID={testIdInput}
          style={[getInputStyle(hasError), styles.input, children !== undefined && styles.besideSwitch]}
        />
        {children}
      </View>
      {message ? (
        <Text
          key={hasError ? 'error' : 'footer'}
          nativeID={messageId}
          accessibilityRole={hasError ? AccessibilityRole.ALERT : undefined}
          maxFontSizeMultiplier={1}
          style={[hasError ? authStyles.inputErrorMessage : authStyles.inputFooterMessage, styles.message, hasError && errorStyle]}
          testID={hasError ? testIdError : undefined}
        >
          {message}
        </Text>
      ) : null}
    </View>
  )
}

const styles = StyleSheet.create({
  input: {width: '100%', outlineStyle: 'solid', outlineWidth: 0},
  besideSwitch: {paddingRight: 64},
  // The negative margin hides one line from the layout, so that the form does not jump when a message appears; longer ones push the rest down.
  message: {position: 'relative', top: 0, marginTop: 7, marginBottom: -19},
})
