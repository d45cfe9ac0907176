import {useIsFocused} from '@react-navigation/native'
import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import {useInert} from '#/design/accessibility/useInert'

/** In a browser, keeps the keyboard out of hidden screens, and restores the focus when the user comes back to one. */
export function ScreenFrame({children}: {children: ReactNode}) {
  const isShown = useIsFocused()
  const frame = useInert(!isShown)

  // In a browser, moves the focus to the top of a new screen, for keyboard and screen reader users. Phones do so by themselves.
  useEffect(() => {
    if (!isShown || typeof document === 'undefined') return
    const focusScreen = () => {
      const element: unknown = frame.current
      // A control on the hidden screen has lost the focus to `body` by now. A pressed tab bar button still has it, and keeps it.
      if (element instanceof HTMLElement && document.activeElement?.contains(element)) element.focus({preventScroll: true})
    }
    const timer = setTimeout(focusScreen, TRANSITION_MS)
    return () => clearTimeout(timer)
  }, [isShown, frame])

  return (
    <View ref={frame} tabIndex={-1} style={[styles.fill, !isShown && hidden]}>
      {children}
    </View>
  )
}

const TRANSITION_MS = 100

/** Keeps browsers from rendering animations on hidden screens. Phones ignore the style: there, hidden screens are detached. */
const hidden = {visibility: 'hidden'} as ViewStyle

const styles = StyleSheet.create({fill: {flex: 1, outlineStyle: 'solid', outlineWidth: 0}})
