import type {ComponentProps} from 'react'
import {TextInput} from './TextInput'

type EmailInputProps = Omit<ComponentProps<typeof TextInput>, 'label' | 'placeholder'> & {
  /** Shown below the field while it is empty. */
  hint?: string
}

export const EmailInput = ({value, hint, ...field}: EmailInputProps) => (
  <TextInput
    {...field}
    label="Email"
    value={value}
    placeholder={value ? undefined : hint}
    autoCapitalize="none"
    autoCorrect={false}
    keyboardType="email-address"
    textContentType="username"
    accessibilityLabel="Email Input"
    testIdError="Email Error"
  />
)
