import type {ComponentType} from 'react'
import {StyleSheet, View} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from './GradientTopDown'

/** HOC that renders a screen on the standard gradient. */
export const withBackground =
  <Props extends object>(Component: ComponentType<Props>) =>
  (props: Props) => (
    <View style={styles.screen}>
      <GradientTopDown colorTop={colors.SecondaryBackground} colorBottom={colors.PrimaryBackground} style={styles.gradient} />
      <Component {...props} />
    </View>
  )

const styles = StyleSheet.create({
  screen: {flex: 1},
  gradient: {position: 'absolute', top: 0, left: 0, width: '100%', height: '100%', zIndex: -1},
})
