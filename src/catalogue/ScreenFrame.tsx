import {useIsFocused} from '@react-navigation/native'
import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View, type ViewStyle} from 'react-native'
import {useInert} from '#/design/accessibility/useInert'

/** A browser's keyboard would walk through hidden screens too. When the listener comes back to one, it is where it was. */
export function ScreenFrame({children}: {children: ReactNode}) {
  const isShown = useIsFocused()
  const frame = useInert(!isShown)

  // On a new screen the keyboard, and whoever is read to, begin at its top. Phones see to that by themselves.
  useEffect(() => {
    if (!isShown || typeof document === 'undefined') return
    const begin = () => {
      const element: unknown = frame.current
      // What was pressed on the former screen has lost the keyboard by now; a tab below the screens keeps it.
      if (element instanceof HTMLElement && document.activeElement?.contains(element)) element.focus({preventScroll: true})
    }
    const timer = setTimeout(begin, SETTLING_MS)
    return () => clearTimeout(timer)
  }, [isShown, frame])

  return (
    <View ref={frame} tabIndex={-1} style={[styles.fill, !isShown && unseen]}>
      {children}
    </View>
  )
}

const SETTLING_MS = 100

/** A browser goes on drawing what moves behind another screen. Phones take hidden screens away by themselves, and ignore the style. */
const unseen = {visibility: 'hidden'} as ViewStyle

const styles = StyleSheet.create({fill: {flex: 1, outlineStyle: 'solid', outlineWidth: 0}})
