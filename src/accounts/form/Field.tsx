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
import {getInputStyle} from '#/accounts/session/validation'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {authStyles} from '#/design/tokens/authStyles'
import {useFont} from '#/design/tokens/loadFonts'
import {textStyles} from '#/design/tokens/textStyles'
import {useShownError} from './useShownError'

/** `true` gives the look of an error without words. */
export type ErrorState = boolean | string | null

type FieldProps = Omit<PlatformTextInputProps, 'onChange' | 'onChangeText' | 'placeholder' | 'style' | 'testID'> & {
  label?: string
  onChange?: (text: string) => void
  error?: ErrorState
  errorStyle?: StyleProp<TextStyle>
  /** Stands under the field while it has no error. */
  placeholder?: string
  style?: StyleProp<ViewStyle>
  testIdInput?: string
  testIdError?: string
  inputRef?: Ref<ComponentRef<typeof PlatformTextInput>>
  /** Drawn over the field's right end. */
  children?: ReactNode
}

// Android and browsers know what may be filled in by these names.
const FILLS: Partial<Record<string, PlatformTextInputProps['autoComplete']>> = {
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
  const place = useShownError(hasError && message)
  // The toolkit's types know only some of the attributes that tie a message to its field.
  const tie = {'aria-invalid': hasError, 'aria-describedby': message ? messageId : undefined}
  // What is submitted may be wrong: the form itself puts the keyboard away. Browsers know the older name only.
  const submission = input.onSubmitEditing && ({submitBehavior: 'submit', blurOnSubmit: false} as const)

  return (
    <View ref={place} style={[authStyles.inputContainer, style]}>
      {label && <Text textStyle="formLabel">{label}</Text>}
      <View>
        <PlatformTextInput
          {...input}
          {...tie}
          {...submission}
          ref={inputRef}
          value={value}
          onChangeText={onChange}
          textContentType={textContentType}
          autoComplete={FILLS[textContentType] ?? 'off'}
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
  // Stays below a caption that has grown. One line takes no room, so that no form moves when it comes and goes; further ones push the rest down.
  message: {position: 'relative', top: 0, marginTop: 7, marginBottom: -19},
})
