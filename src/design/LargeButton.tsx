import type {ComponentProps} from 'react'
import {ButtonFilled} from './ButtonFilled'
import {authStyles} from './tokens/authStyles'

type LargeButtonProps = Omit<ComponentProps<typeof ButtonFilled>, 'buttonTextStyle'> & {
  title: string
  /** Accessibility label, for a title that changes. Defaults to the title. */
  name?: string
  hint: string
  /** For the secondary of two buttons. */
  isOutlined?: boolean
}

/** A full-width button. */
export const LargeButton = ({title, name = title, hint, isOutlined = false, style, ...button}: LargeButtonProps) => (
  <ButtonFilled
    {...button}
    title={title}
    buttonTextStyle={isOutlined ? 'buttonLargeWhite' : 'buttonLarge'}
    style={[isOutlined && authStyles.unfilledButton, style]}
    accessible
    accessibilityLabel={name}
    accessibilityHint={hint}
  />
)
