import {type ComponentRef, useCallback, useEffect, useMemo, useRef, useState} from 'react'
import {Keyboard, KeyboardAvoidingView, type KeyboardAvoidingViewProps, ScrollView, StyleSheet, View} from 'react-native'
import {phone} from '#/platform/phone/phone'
import {FormContext} from './useShownError'

const isAndroid = phone.os === 'android'

/** The line below a field takes no room in the layout, and wants some air. */
const BELOW_FIELD = 28

type KeyboardAvoidProps = KeyboardAvoidingViewProps & {refusals?: number}

/** Keeps a form above the keyboard. */
export function KeyboardAvoid({children, refusals = 0, ...frame}: KeyboardAvoidProps) {
  const coveredHeight = useCoveredHeight()
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null)
  const content = useRef<ComponentRef<typeof View>>(null)
  const scrolled = useRef(0)
  // With the keyboard's part: it goes before a form is checked.
  const frameHeight = useRef(0)
  const reveal = useCallback((part: ComponentRef<typeof View>) => {
    if (!content.current) return
    part.measureLayout(content.current, (_x, top, _width, height) => {
      const lowest = top + height + BELOW_FIELD - frameHeight.current
      const y = Math.min(top, Math.max(lowest, scrolled.current))
      if (y === scrolled.current) return
      scrolled.current = y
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
      {/* A press on a button counts at once, also while the keyboard is up. */}
      <ScrollView
        ref={scroll}
        onScroll={({nativeEvent}) => {
          scrolled.current = nativeEvent.contentOffset.y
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

/** What Android's keyboard covers. The toolkit's own view counts from the top of the screen, and the application begins below the status bar. */
function useCoveredHeight() {
  // Coming from another form, the keyboard may be standing already, and nobody tells of it again. A browser has no keyboard to measure.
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
