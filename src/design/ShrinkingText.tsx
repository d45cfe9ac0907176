import {useEffect, useState} from 'react'
import {type LayoutChangeEvent, StyleSheet, Text, type TextProps} from 'react-native'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {phone} from '#/platform/phone/phone'

const STEP = 0.95
const SMALLEST = 0.2

/** A polyfill for `adjustsFontSizeToFit` in browsers. */
export function ShrinkingText({children, style, numberOfLines, onLayout, ...rest}: TextProps) {
  const {fontSize = 14, lineHeight, fontFamily = '', textTransform} = StyleSheet.flatten(style) ?? {}
  const text = textTransform === 'uppercase' ? String(children).toUpperCase() : String(children)
  const [width, setWidth] = useState(0)
  const [scale, setScale] = useState(1)

  useEffect(() => {
    if (!width || !numberOfLines) return
    const findScale = async () => {
      let next = 1
      while (next > SMALLEST && (await phone.measureText({text, width, fontFamily, fontSize: fontSize * next})).lineCount > numberOfLines) next *= STEP
      return next
    }
    return ifStillMounted(findScale(), setScale)
  }, [text, width, numberOfLines, fontFamily, fontSize])

  const onBoxLayout = (event: LayoutChangeEvent) => {
    // Smaller text may narrow its own box, so keep the largest width.
    setWidth(Math.max(width, Math.ceil(event.nativeEvent.layout.width)))
    onLayout?.(event)
  }

  return (
    <Text
      {...rest}
      style={[style, {fontSize: fontSize * scale}, lineHeight !== undefined && {lineHeight: lineHeight * scale}]}
      numberOfLines={numberOfLines}
      onLayout={onBoxLayout}
    >
      {children}
    </Text>
  )
}
