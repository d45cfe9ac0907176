import {type ComponentRef, useCallback, useEffect, useRef, useState} from 'react'
import {Keyboard, KeyboardAvoidingView, type KeyboardAvoidingViewProps, ScrollView, StyleSheet, View} from 'react-native'
import {phone} from '#/platform/phone/phone'
import {RevealContext} from './useShownError'

const isAndroid = phone.os === 'android'

/** Keeps a form above the keyboard. */
export function KeyboardAvoid({children, ...frame}: KeyboardAvoidingViewProps) {
  const coveredHeight = useCoveredHeight()
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null)
  const content = useRef<ComponentRef<typeof View>>(null)
  const scrolled = useRef(0)
  const reveal = useCallback((part: ComponentRef<typeof View>) => {
    if (!content.current) return
    part.measureLayout(content.current, (_x, y) => {
      if (y >= scrolled.current) return
      // Of several parts the uppermost counts.
      scrolled.current = y
      scroll.current?.scrollTo({y})
    })
  }, [])
  return (
    <KeyboardAvoidingView behavior={isAndroid ? undefined : 'padding'} {...frame} style={[styles.frame, {paddingBottom: coveredHeight}]}>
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
          <RevealContext value={reveal}>{children}</RevealContext>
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
