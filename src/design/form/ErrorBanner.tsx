import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useRevealError} from './useRevealError'

type ErrorBannerProps = {text?: string; containerStyle?: StyleProp<ViewStyle>}

/** An error that concerns the whole form, not one field. */
export function ErrorBanner({text = 'Missing Text', containerStyle}: ErrorBannerProps) {
  const viewRef = useRevealError(text)
  return (
    <View ref={viewRef} style={[styles.container, containerStyle]}>
      <Text
        textStyle="buttonSmall"
        style={styles.text}
        numberOfLines={2}
        maxFontSizeMultiplier={1}
        accessibilityRole={AccessibilityRole.ALERT}
        testID="Error Email Text"
      >
        {text}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  container: {width: '100%', marginVertical: 11},
  text: {lineHeight: 12, color: colors.Error, textAlign: 'left', textTransform: 'uppercase'},
})
