import {Accelerometer} from 'expo-sensors'
import {Platform} from 'react-native'
import type {Off} from '../contract'
import type {Turned} from './contract'

const INTERVAL_MS = 300
const THRESHOLD = 0.75 // share of gravity along one edge; in between, the last position is kept

// The systems measure gravity with opposite signs.
const SIGN = Platform.OS === 'ios' ? -1 : 1

function position({x, y}: {x: number; y: number}): Turned | null {
  if (SIGN * y > THRESHOLD) return 'portrait'
  if (SIGN * x > THRESHOLD) return 'landscape-left'
  if (SIGN * x < -THRESHOLD) return 'landscape-right'
  return null
}

/** Reads the accelerometer, because the system only reports the screen's orientation, which may be locked. */
export function onTurned(cb: (to: Turned) => void): Off {
  let last: Turned | null = null
  Accelerometer.setUpdateInterval(INTERVAL_MS)
  const subscription = Accelerometer.addListener(gravity => {
    const now = position(gravity)
    if (now === null || now === last) return
    const first = last === null // the initial position is not a change
    last = now
    if (!first) cb(now)
  })
  return () => subscription.remove()
}
