import {Accelerometer} from 'expo-sensors'
import {Platform} from 'react-native'
import type {Off} from '../contract'
import type {Turned} from './contract'

const LOOK_EVERY_MS = 300
const CLEARLY = 0.75 // of gravity along one edge; between two positions the last one holds

// The systems measure gravity with opposite signs.
const SIGN = Platform.OS === 'ios' ? -1 : 1

function position({x, y}: {x: number; y: number}): Turned | null {
  if (SIGN * y > CLEARLY) return 'portrait'
  if (SIGN * x > CLEARLY) return 'landscape-left'
  if (SIGN * x < -CLEARLY) return 'landscape-right'
  return null
}

/** Reads how the phone is held: the system reports the screen, which a lock holds still. */
export function onTurned(cb: (to: Turned) => void): Off {
  let last: Turned | null = null
  Accelerometer.setUpdateInterval(LOOK_EVERY_MS)
  const subscription = Accelerometer.addListener(gravity => {
    const now = position(gravity)
    if (now === null || now === last) return
    const first = last === null // where the phone is at first is no turn
    last = now
    if (!first) cb(now)
  })
  return () => subscription.remove()
}
