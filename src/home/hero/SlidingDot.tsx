import {Animated, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'

type CircleProps = {color?: string; opacity?: number; width?: number; height?: number; style?: StyleProp<ViewStyle>; testID?: string}

const Circle = ({color = '#FFF', opacity = 1, width = 12, height = 12, style, testID}: CircleProps) => (
  <View style={[{width, height, opacity, backgroundColor: color, borderRadius: width / 2}, style]} testID={testID} />
)

type SlidingDotProps = {
  /** The carousel's scroll offset. Animates the bright dot. */
  scrollX: Animated.Value
  data: readonly unknown[]
  totalCardWidth: number
  dotSize: number
  spaceBetween: number
  color: string
  activeIndex: number
}

export function SlidingDot({scrollX, data, totalCardWidth, dotSize, spaceBetween, color, activeIndex}: SlidingDotProps) {
  const translateX = scrollX.interpolate({inputRange: [0, totalCardWidth], outputRange: [0, dotSize + spaceBetween]})
  const size = {width: dotSize, height: dotSize}
  return (
    <View style={styles.strip}>
      <View style={[styles.dots, {height: dotSize}]}>
        {data.map((_, index) => (
          <Circle
            // biome-ignore lint/suspicious/noArrayIndexKey: the dots are all alike
            key={index}
            color={color}
            opacity={0.4}
            {...size}
            style={{marginRight: spaceBetween}}
            testID={`hero-dot-${index}${index === activeIndex ? '-selected' : ''}`}
          />
        ))}
        <Animated.View style={[styles.moving, {transform: [{translateX}]}]}>
          <Circle color={color} {...size} />
        </Animated.View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  strip: {width: '100%', alignItems: 'center'},
  dots: {flexDirection: 'row'},
  moving: {position: 'absolute', left: 0, top: 0},
})
