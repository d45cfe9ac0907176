import {useEffect} from 'react'
import {StyleSheet} from 'react-native'
import Animated, {useAnimatedStyle, useSharedValue, withDelay, withTiming} from 'react-native-reanimated'
import {Spinner} from '#/design/primitives/Spinner'

/** A spinner that appears after a delay, so that it does not flash up when a response is fast. */
export function LateSpinner() {
  const opacity = useSharedValue(0)
  const fadeStyle = useAnimatedStyle(() => ({opacity: opacity.value}))
  useEffect(() => {
    opacity.value = withDelay(300, withTiming(1, {duration: 150}))
  }, [opacity])
  return (
    <Animated.View style={fadeStyle}>
      <Spinner spinnerStyle={styles.spinner} />
    </Animated.View>
  )
}

const styles = StyleSheet.create({spinner: {flexGrow: 0, flexBasis: 60, marginTop: 16}})
