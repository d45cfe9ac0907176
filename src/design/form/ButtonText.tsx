import {type StyleProp, StyleSheet, TouchableOpacity, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import type {TextStyleName} from '#/design/tokens/textStyles'

type ButtonTextProps = {
  title?: string
  onPress?: () => void
  textStyle?: TextStyleName
  accessibilityLabel?: string
  accessibilityHint?: string
  testID?: string
  style?: StyleProp<ViewStyle>
}

export const ButtonText = ({title = '', onPress = () => {}, textStyle = 'buttonJumbo', style, ...props}: ButtonTextProps) => (
  <TouchableOpacity {...props} onPress={onPress} style={[styles.touchable, style]} accessible accessibilityRole={AccessibilityRole.BUTTON}>
    <Text textStyle={textStyle} style={styles.title}>
      {title}
    </Text>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  touchable: {alignSelf: 'center', justifyContent: 'center', minHeight: 44, paddingHorizontal: 12},
  title: {textTransform: 'uppercase'},
})
