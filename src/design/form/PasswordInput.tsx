import {type ComponentProps, type ComponentRef, type Ref, useState} from 'react'
import {StyleSheet, type TextInput, TouchableOpacity} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {Field} from './Field'

type PasswordInputProps = Pick<
  ComponentProps<typeof Field>,
  'value' | 'onChange' | 'onSubmitEditing' | 'error' | 'errorStyle' | 'placeholder' | 'textContentType' | 'returnKeyType' | 'returnKeyLabel' | 'style'
> & {passwordRef?: Ref<ComponentRef<typeof TextInput>>}

export function PasswordInput({passwordRef, ...field}: PasswordInputProps) {
  const [isVisible, setIsVisible] = useState(false)
  const toggle = () => {
    setIsVisible(!isVisible)
    // Screen reader users must know whether others can read their password.
    phone.announce(isVisible ? 'Password hidden' : 'Password shown')
  }
  return (
    <Field
      {...field}
      label="Password"
      inputRef={passwordRef}
      secureTextEntry={!isVisible}
      autoCapitalize="none"
      autoCorrect={false}
      accessibilityLabel="Password Input"
      testIdInput="Password Input"
      testIdError="Password Error"
    >
      <TouchableOpacity
        onPress={toggle}
        hitSlop={SLOP}
        style={styles.switch}
        accessible
        accessibilityRole={AccessibilityRole.BUTTON}
        accessibilityLabel="Toggle Password Visibility"
        accessibilityHint="Hide or show password"
        testID="Toggle Password"
      >
        <Text textStyle="buttonSmall" style={styles.title}>
          {isVisible ? 'Hide' : 'Show'}
        </Text>
      </TouchableOpacity>
    </Field>
  )
}

const SLOP = {left: 15, bottom: 15}
const styles = StyleSheet.create({
  switch: {position: 'absolute', right: 0, bottom: 0, height: '80%', justifyContent: 'center', paddingLeft: 15, zIndex: 2},
  title: {color: colors.CloudyBlue, textTransform: 'uppercase'},
})
