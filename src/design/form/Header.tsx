import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Left} from '#/design/icons/app/Left'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'

type HeaderProps = {onPress?: () => void; containerStyle?: StyleProp<ViewStyle>}

/** The back button at the top left of a form. */
export const Header = ({onPress, containerStyle}: HeaderProps) => (
  <View style={[styles.box, containerStyle]} testID="Back">
    <TouchableIcon
      IconComponent={Left}
      onPress={onPress}
      containerStyle={styles.touchable}
      accessible
      accessibilityLabel="Back"
      accessibilityHint="Navigate to the previous screen"
    />
  </View>
)

const styles = StyleSheet.create({
  box: {width: 24, height: 24, marginVertical: 24, alignSelf: 'flex-start'},
  // A larger touch target that takes no extra space in the layout.
  touchable: {width: 48, height: 48, margin: -12, padding: 12},
})
