import {StyleSheet, type TextStyle, View} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'

export const MainBackgroundGradient = () => <GradientTopDown colorTop={colors.Black} colorBottom={colors.PrimaryBackground} style={styles.background} />

/** Fades artwork into the color at the top and bottom, with half opacity in the middle. */
export const TopGradientLayer = ({height, color}: {height: number; color: string}) => (
  <View style={[styles.layer, {height}]}>
    <GradientTopDown colorTop={color} colorBottom={color} opacityBottom={0.5} height="50%" />
    <GradientTopDown colorTop={color} colorBottom={color} opacityTop={0.5} height="50%" />
  </View>
)

/** A text shadow that keeps text legible over any artwork. */
export const overArtwork: TextStyle = {textShadowColor: colors.Black, textShadowOffset: {width: 0, height: 0}, textShadowRadius: 6}

const styles = StyleSheet.create({
  background: {position: 'absolute', top: 0, left: 0},
  layer: {pointerEvents: 'none', position: 'absolute', top: 0, left: 0, width: '100%'},
})
