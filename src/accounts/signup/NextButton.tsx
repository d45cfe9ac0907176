import type {StyleProp, ViewStyle} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'

type NextButtonProps = {customTitle?: string; isSubmitting?: boolean; onPress?: () => void; containerStyle?: StyleProp<ViewStyle>}

/** The button that every step of the sign-up ends with. */
export function NextButton({customTitle = '', isSubmitting = false, onPress, containerStyle}: NextButtonProps) {
  const label = isSubmitting ? 'In Progress' : customTitle || 'Next'
  return (
    <ButtonFilled
      title={label}
      onPress={onPress}
      disabled={isSubmitting}
      isProcessing={isSubmitting}
      buttonTextStyle="buttonLarge"
      style={containerStyle}
      accessible
      accessibilityLabel={label}
      accessibilityHint="Navigates to the next screen"
      testID={label}
    />
  )
}
