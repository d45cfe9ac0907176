import {type ReactNode, useEffect, useState} from 'react'
import {Animated, Pressable, type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {startAnimationWithTiming} from '#/design/animations'

const FADE_MS = 250

type PressableFadeProps = {visible: boolean; keepMounted?: boolean; style?: StyleProp<ViewStyle>; onPress: () => void; children?: ReactNode; testID?: string}

/** A fading layer that handles presses even while it is invisible. */
export function PressableFade({visible, keepMounted = false, style, onPress, children, testID}: PressableFadeProps) {
  const [opacity] = useState(() => new Animated.Value(visible ? 1 : 0))
  useEffect(() => startAnimationWithTiming(opacity, {toValue: visible ? 1 : 0, duration: FADE_MS, useNativeDriver: true}), [opacity, visible])
  return (
    <Animated.View style={[style, {opacity}]} testID={testID}>
      {/* Not accessible: screen readers have a separate button for the same action. */}
      <Pressable style={StyleSheet.absoluteFill} onPress={onPress} accessible={false} tabIndex={-1} />
      {(visible || keepMounted) && children}
    </Animated.View>
  )
}
