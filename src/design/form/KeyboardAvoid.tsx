import {type ComponentRef, useCallback, useEffect, useMemo, useRef, useState} from 'react'
import {Keyboard, KeyboardAvoidingView, type KeyboardAvoidingViewProps, ScrollView, StyleSheet, View} from 'react-native'
import {phone} from '#/platform/phone/phone'
import {FormContext} from './useRevealError'

const isAndroid = phone.os === 'android'

/** Room for the message below a field, which takes no space in the layout. */
const BELOW_FIELD = 28

type KeyboardAvoidProps = KeyboardAvoidingViewProps & {refusals?: number}

/** Keeps a form above the keyboard. */
export function KeyboardAvoid({children, refusals = 0, ...frame}: KeyboardAvoidProps) {
  const coveredHeight = useCoveredHeight()
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null)
  const content = useRef<ComponentRef<typeof View>>(null)
  const scrollY = useRef(0)
  // The height without a keyboard: `useSubmit` hides it before the form is validated.
  const frameHeight = useRef(0)
  const reveal = useCallback((part: ComponentRef<typeof View>) => {
    if (!content.current) return
    part.measureLayout(content.current, (_x, top, _width, height) => {
      const minY = top + height + BELOW_FIELD - frameHeight.current
      const y = Math.min(top, Math.max(minY, scrollY.current))
      if (y === scrollY.current) return
      scrollY.current = y
      scroll.current?.scrollTo({y})
    })
  }, [])
  const form = useMemo(() => ({reveal, refusals}), [reveal, refusals])
  return (
    <KeyboardAvoidingView
      behavior={isAndroid ? undefined : 'padding'}
      {...frame}
      onLayout={({nativeEvent}) => {
        frameHeight.current = nativeEvent.layout.height
      }}
      style={[styles.frame, {paddingBottom: coveredHeight}]}
    >
      {/* "handled": the first tap on a button presses it, instead of only hiding the keyboard. */}
      <ScrollView
        ref={scroll}
        onScroll={({nativeEvent}) => {
          scrollY.current = nativeEvent.contentOffset.y
        }}
        scrollEventThrottle={16}
        bounces={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
      >
        <View ref={content} style={styles.content}>
          <FormContext value={form}>{children}</FormContext>
        </View>
      </ScrollView>
    </KeyboardAvoidingView>
  )
}

/** Height of Android's keyboard. `KeyboardAvoidingView` measures from the top of the screen, but there the app starts below the status bar. */
function useCoveredHeight() {
  // When the previous form left the keyboard open, no event follows. Browsers have no `Keyboard.metrics`.
  const [height, setHeight] = useState(() => (isAndroid ? (Keyboard.metrics?.()?.height ?? 0) : 0))
  useEffect(() => {
    if (!isAndroid) return
    const shown = Keyboard.addListener('keyboardDidShow', ({endCoordinates}) => setHeight(endCoordinates.height))
    const hidden = Keyboard.addListener('keyboardDidHide', () => setHeight(0))
    return () => {
      shown.remove()
      hidden.remove()
    }
  }, [])
  return height
}

const styles = StyleSheet.create({frame: {flex: 1}, content: {flexGrow: 1}})
