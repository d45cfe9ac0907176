import {type ReactNode, useEffect, useState} from 'react'
import {Animated, type StyleProp, type ViewStyle} from 'react-native'
import {startAnimationWithTiming} from '#/design/animations'

type FadeInViewProps = {
  children?: ReactNode
  style?: StyleProp<ViewStyle>
  visible: boolean
  /** Milliseconds. */
  fadeDuration?: number
  onHiddenCallback?: () => void
}

const nothing = () => undefined

/** Fades its content in when it first shows, and out and in again with `visible`. */
export function FadeInView({children, style, visible, fadeDuration = 500, onHiddenCallback = nothing}: FadeInViewProps) {
  const [opacity] = useState(() => new Animated.Value(0))
  useEffect(() => {
    startAnimationWithTiming(opacity, {toValue: visible ? 1 : 0, duration: fadeDuration, useNativeDriver: true}, ({finished}) => {
      if (finished && !visible) onHiddenCallback()
    })
  }, [opacity, visible, fadeDuration, onHiddenCallback])
  return <Animated.View style={[style, {opacity}]}>{children}</Animated.View>
}
