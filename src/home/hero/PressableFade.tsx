import {type ReactNode, useEffect, useState} from 'react'
import {Animated, Pressable, type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {startAnimationWithTiming} from '#/design/animations'

const FADE_MS = 250

type PressableFadeProps = {visible: boolean; keepsContent?: boolean; style?: StyleProp<ViewStyle>; onPress: () => void; children?: ReactNode; testID?: string}

/** A layer that takes presses also while it cannot be seen. */
export function PressableFade({visible, keepsContent = false, style, onPress, children, testID}: PressableFadeProps) {
  const [opacity] = useState(() => new Animated.Value(visible ? 1 : 0))
  useEffect(() => startAnimationWithTiming(opacity, {toValue: visible ? 1 : 0, duration: FADE_MS, useNativeDriver: true}), [opacity, visible])
  return (
    <Animated.View style={[style, {opacity}]} testID={testID}>
      {/* What it does has a button of its own, for those who don't see the picture. */}
      <Pressable style={StyleSheet.absoluteFill} onPress={onPress} accessible={false} tabIndex={-1} />
      {(visible || keepsContent) && children}
    </Animated.View>
  )
}
