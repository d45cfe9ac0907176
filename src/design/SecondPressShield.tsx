import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {createListeners} from '#/platform/listeners'

/** Two presses closer together than this are a double tap. */
const SECOND_PRESS_MS = 300

const onOverlayClosed = createListeners()

/**
 * Blocks the second press of a double tap, which would otherwise hit what has just appeared under the finger.
 * Render it as the last child of an overlay (`isOnTop`), and of the views that are uncovered when an overlay closes.
 */
export function SecondPressShield({isOnTop = false}: {isOnTop?: boolean}) {
  const [isUp, setIsUp] = useState(isOnTop)
  useEffect(() => onOverlayClosed.add(() => setIsUp(true)), [])
  useEffect(() => {
    if (!isOnTop) return
    setIsUp(true)
    return () => onOverlayClosed.notify()
  }, [isOnTop])
  useEffect(() => {
    if (!isUp) return
    const timer = setTimeout(() => setIsUp(false), SECOND_PRESS_MS)
    return () => clearTimeout(timer)
  }, [isUp])
  return isUp && <View style={StyleSheet.absoluteFill} />
}
