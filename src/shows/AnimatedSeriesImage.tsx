import {useMemo} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import Animated, {Easing, type SharedValue, useAnimatedStyle, useSharedValue, withTiming} from 'react-native-reanimated'
import {getSeriesImage, IMAGE_STANDARD_SIZES, type ImageSource} from '#/data/content/artwork'
import type {Series} from '#/data/content/records'
import {Picture} from '#/design/primitives/Picture'
import {colors} from '#/design/tokens/colors'
import {TopGradientLayer} from './gradients'
import {SCROLL_VIEW_TOP_OFFSET} from './layout'

type AnimatedSeriesImageProps = {
  series?: Series | null
  width: number
  /** Moves the image while the page scrolls. */
  backgroundTranslateY: SharedValue<number>
  /** Halves the strip below the artwork, when the tabs directly follow the title. */
  adjustTransitionHeight: boolean
}

/** The show's artwork in the background of its page. */
export function AnimatedSeriesImage({series, width, backgroundTranslateY, adjustTransitionHeight}: AnimatedSeriesImageProps) {
  const source = useMemo(() => getSeriesImage({series, width: IMAGE_STANDARD_SIZES.MEDIUM}), [series])
  const translateStyle = useAnimatedStyle(() => ({transform: [{translateY: backgroundTranslateY.value}]}))
  const stripHeight = adjustTransitionHeight ? SCROLL_VIEW_TOP_OFFSET / 2 : SCROLL_VIEW_TOP_OFFSET
  return (
    <Animated.View style={[StyleSheet.absoluteFill, styles.layer, translateStyle]}>
      <AnimatedFastImage key={series?.id} source={source} imageContainerStyle={{width, height: width}} shouldAnimate={Boolean(series)} testID="show-image" />
      {series && (
        <>
          <View style={[styles.strip, {height: stripHeight}]} />
          <TopGradientLayer height={width} color={colors.Holly} />
        </>
      )}
    </Animated.View>
  )
}

type AnimatedFastImageProps = {
  source: ImageSource
  imageContainerStyle: ViewStyle
  shouldAnimate: boolean
  testID?: string
}

/** An image that fades in once it has loaded. */
function AnimatedFastImage({source, imageContainerStyle, shouldAnimate, testID}: AnimatedFastImageProps) {
  const opacity = useSharedValue(0)
  const fadeStyle = useAnimatedStyle(() => ({opacity: opacity.value}))
  const fadeIn = () => {
    if (shouldAnimate) opacity.value = withTiming(1, {duration: 250, easing: Easing.inOut(Easing.ease)})
  }
  return (
    <Animated.View style={[imageContainerStyle, fadeStyle]}>
      <Picture source={source} contentFit="cover" accessibilityLabel="" style={styles.image} onLoadEnd={fadeIn} testID={testID} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  layer: {backgroundColor: colors.PrimaryBackground},
  strip: {backgroundColor: colors.Holly},
  image: {width: '100%', height: '100%'},
})
