import type {ComponentProps} from 'react'
import {ButtonFilled} from './ButtonFilled'
import {authStyles} from './tokens/authStyles'

type LargeButtonProps = Omit<ComponentProps<typeof ButtonFilled>, 'buttonTextStyle'> & {
  title: string
  /** Where the title changes, the name stays. */
  name?: string
  hint: string
  /** For the second of two choices. */
  isOutlined?: boolean
}

/** A button as wide as its page, whose title is also its name to a screen reader. */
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
