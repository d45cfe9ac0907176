import {KeyboardAvoidingView, type KeyboardAvoidingViewProps, ScrollView, StyleSheet} from 'react-native'
import {phone} from '#/platform/phone/phone'

/** Keeps a form above the keyboard. On Android the system does so by itself. */
export const KeyboardAvoid = ({children, ...frame}: KeyboardAvoidingViewProps) => (
  <KeyboardAvoidingView behavior={phone.os === 'ios' ? 'padding' : undefined} {...frame} style={styles.frame}>
    {/* A press on a button counts at once, also while the keyboard is up. */}
    <ScrollView bounces={false} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
      {children}
    </ScrollView>
  </KeyboardAvoidingView>
)

const styles = StyleSheet.create({frame: {flex: 1}, content: {flexGrow: 1}})
