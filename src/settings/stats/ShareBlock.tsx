/*
 * Offers the buttons for sharing the stats, with a promotional text below them. On iOS there are
 * two, one for Instagram Stories and one for the other options; elsewhere a single button with a
 * title of its own remains. Both report through the same callback, and the parent's busy flag
 * disables them together.
 */
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'
import type {TextStyleName} from '#/design/tokens/textStyles'
import {phone} from '#/platform/phone/phone'
import {StatText} from './StatText'

type ShareBlockProps = {
  /**
   * The flag is true only from the Instagram button, so outside iOS the callback receives false.
   */
  onShare: (isInstagramStory: boolean) => void
  isBusy: boolean
  promotionalText?: string
  buttonStyle?: StyleProp<ViewStyle>
  buttonTextStyle?: TextStyleName
  textStyle?: TextStyleName
}

const isIos = phone.os === 'ios'

export function ShareBlock({onShare, isBusy, promotionalText, buttonStyle, buttonTextStyle, textStyle}: ShareBlockProps) {
  // Shared by both buttons, so that while one share is being prepared neither of them can start a
  // second.
  const buttonProps = {style: buttonStyle, buttonTextStyle, disabled: isBusy, accessible: true}
  return (
    <View style={styles.block}>
      {isIos && (
        <ButtonFilled
          {...buttonProps}
          title="Share To Instagram Stories"
          accessibilityLabel="Share To Instagram Stories"
          onPress={() => onShare(true)}
          testID="listening-stats-share-instagram-button"
        />
      )}
      <ButtonFilled
        {...buttonProps}
        title={isIos ? 'More Share Options' : 'Share My Stats'}
        accessibilityLabel={isIos ? 'More Share Options' : 'Share My Stats'}
        onPress={() => onShare(false)}
        testID="listening-stats-share-button"
      />
      <StatText textStyle={textStyle} style={styles.text}>
        {promotionalText}
      </StatText>
    </View>
  )
}

const styles = StyleSheet.create({
  block: {gap: 16, paddingHorizontal: 20, paddingVertical: 24},
  text: {textAlign: 'center'},
})
