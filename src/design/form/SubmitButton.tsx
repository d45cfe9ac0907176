import type {ComponentProps} from 'react'
import {StyleSheet} from 'react-native'
import {ButtonFilled} from '../ButtonFilled'
import type {useSubmit} from './useSubmit'

type SubmitButtonProps = Omit<ComponentProps<typeof ButtonFilled>, 'onPress' | 'isProcessing' | 'disabled' | 'accessibilityLabel'> & {
  /** From `useSubmit`. */
  form: Pick<ReturnType<typeof useSubmit>, 'isBusy' | 'submit'>
  title: string
  busyTitle?: string
}

/** The button of a form. The space above it has room for the message of the last field. */
export const SubmitButton = ({form: {isBusy, submit}, title, busyTitle = 'Processing', style, ...button}: SubmitButtonProps) => (
  <ButtonFilled
    {...button}
    title={isBusy ? busyTitle : title}
    onPress={submit}
    isProcessing={isBusy}
    disabled={isBusy}
    accessible
    accessibilityLabel={title}
    style={[styles.button, style]}
  />
)

const styles = StyleSheet.create({button: {marginTop: 56}})
