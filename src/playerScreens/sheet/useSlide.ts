import {useEffect, useRef, useState} from 'react'
import {Animated, useWindowDimensions} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'
import {clearInteractionHandle} from '#/core/interactions'
import {SCREEN_PLAYER} from '#/data/screens'
import {startSpringAnimation} from '#/design/animations'

/** Animates the player in and out. Both `isOpen` and `isClosed` are false during the animation. */
export function useSlide(isVisible: boolean) {
  // The window outgrows the device's height as it was at the start when the user makes everything smaller in Android's settings, or unfolds the phone.
  const distance = Math.max(deviceInfo.height, useWindowDimensions().height) + useSafeAreaInsets().top
  const offset = useRef(new Animated.Value(distance)).current
  const [settled, setSettled] = useState<'open' | 'closed' | null>('closed')

  useEffect(() => {
    setSettled(null)
    startSpringAnimation({
      value: offset,
      toValue: isVisible ? 0 : distance,
      useNativeDriver: true,
      callback: ({finished}) => {
        clearInteractionHandle(SCREEN_PLAYER)
        if (finished) setSettled(isVisible ? 'open' : 'closed')
      },
    })
  }, [isVisible, distance, offset])

  return {offset, isOpen: settled === 'open', isClosed: settled === 'closed' && !isVisible}
}
