import {type ImageStyle, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {Image} from './Image'

type LoaderProps = {containerStyle?: StyleProp<ViewStyle>; loaderStyle?: StyleProp<ImageStyle>}

export const Loader = ({containerStyle, loaderStyle}: LoaderProps) => (
  <View style={[styles.container, containerStyle]} accessible accessibilityRole={AccessibilityRole.PROGRESSBAR} accessibilityLabel="Loading">
    <Image local source={loadingRing} style={[styles.ring, loaderStyle]} />
  </View>
)

const styles = StyleSheet.create({
  container: {width: '100%', height: '100%', flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.PrimaryBackground},
  ring: {width: 60, height: 60},
})
