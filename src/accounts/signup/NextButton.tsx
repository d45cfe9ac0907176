import type {StyleProp, ViewStyle} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'

type NextButtonProps = {customTitle?: string; isSubmitting?: boolean; onPress?: () => void; containerStyle?: StyleProp<ViewStyle>}

/** The button at the end of each sign-up step. */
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
