import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {createListeners} from '#/platform/listeners'

/** Nobody looks and presses again within this. */
const SECOND_PRESS_MS = 300

const departures = createListeners()

/**
 * Whoever presses twice in a hurry means one thing, and not what has come under the finger in between.
 * The last child of what opens over everything else (`isOnTop`), and of what is uncovered when that goes.
 */
export function SecondPressShield({isOnTop = false}: {isOnTop?: boolean}) {
  const [isUp, setIsUp] = useState(isOnTop)
  useEffect(() => departures.add(() => setIsUp(true)), [])
  useEffect(() => {
    if (!isOnTop) return
    setIsUp(true)
    return () => departures.notify()
  }, [isOnTop])
  useEffect(() => {
    if (!isUp) return
    const timer = setTimeout(() => setIsUp(false), SECOND_PRESS_MS)
    return () => clearTimeout(timer)
  }, [isUp])
  return isUp && <View style={StyleSheet.absoluteFill} />
}
