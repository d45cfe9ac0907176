import {type ReactNode, useEffect, useState} from 'react'
import {Animated, type StyleProp, type ViewStyle} from 'react-native'
import {startAnimationWithTiming} from '#/design/animations'

type FadeInViewProps = {
  children?: ReactNode
  style?: StyleProp<ViewStyle>
  visible: boolean
  /** Milliseconds. */
  fadeDuration?: number
  onShownCallback?: () => void
  onHiddenCallback?: () => void
}

const noop = () => undefined

/** Fades its children in on mount, and in or out when `visible` changes. */
export function FadeInView({children, style, visible, fadeDuration = 500, onShownCallback = noop, onHiddenCallback = noop}: FadeInViewProps) {
  const [opacity] = useState(() => new Animated.Value(0))
  useEffect(() => {
    startAnimationWithTiming(opacity, {toValue: visible ? 1 : 0, duration: fadeDuration, useNativeDriver: true}, ({finished}) => {
      if (!finished) return
      if (visible) onShownCallback()
      else onHiddenCallback()
    })
  }, [opacity, visible, fadeDuration, onShownCallback, onHiddenCallback])
  return <Animated.View style={[style, {opacity}]}>{children}</Animated.View>
}
