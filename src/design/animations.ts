import {Animated, Easing} from 'react-native'
import {phone} from '#/platform/phone/phone'

export const DEFAULT_ANIMATION_MS = 300

type OnEnd = (result: {finished: boolean}) => void

type Timing = Pick<Animated.TimingAnimationConfig, 'toValue' | 'duration' | 'easing'> & {useNativeDriver?: boolean}

export function startAnimationWithTiming(
  value: Animated.Value,
  {toValue, duration = DEFAULT_ANIMATION_MS, easing = Easing.linear, useNativeDriver = false}: Timing,
  onEnd: OnEnd = () => {},
) {
  Animated.timing(value, {toValue, duration, easing, useNativeDriver: useNativeDriver && phone.nativeAnimations}).start(onEnd)
}

type Spring = {value: Animated.Value; toValue: number; useNativeDriver?: boolean; callback?: OnEnd}

/** A stiff spring without overshoot. */
export function startSpringAnimation({value, toValue, useNativeDriver = false, callback = () => {}}: Spring) {
  Animated.spring(value, {
    toValue,
    useNativeDriver: useNativeDriver && phone.nativeAnimations,
    stiffness: 1000,
    damping: 500,
    mass: 3,
    overshootClamping: true,
    restDisplacementThreshold: 10,
    restSpeedThreshold: 10,
  }).start(callback)
}
