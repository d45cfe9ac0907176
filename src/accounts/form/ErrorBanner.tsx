import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSpoken} from '#/design/accessibility/useSpoken'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type ErrorBannerProps = {text?: string; containerStyle?: StyleProp<ViewStyle>}

/** What is wrong with a form as a whole. */
export function ErrorBanner({text = 'Missing Text', containerStyle}: ErrorBannerProps) {
  useSpoken(text)
  return (
    <View style={[styles.container, containerStyle]}>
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
