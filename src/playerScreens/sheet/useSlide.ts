import {useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'
import {clearInteractionHandle} from '#/core/interactions'
import {SCREEN_PLAYER} from '#/data/screens'
import {startSpringAnimation} from '#/design/animations'

/** Moves the sheet between its place, where it `isRaised`, and just below the screen, where it `isAway`. On its way it is neither. */
export function useSlide(isVisible: boolean) {
  const travel = deviceInfo.height + useSafeAreaInsets().top
  const offset = useRef(new Animated.Value(travel)).current
  const [rest, setRest] = useState<'raised' | 'away' | null>('away')

  useEffect(() => {
    setRest(null)
    startSpringAnimation({
      value: offset,
      toValue: isVisible ? 0 : travel,
      useNativeDriver: true,
      callback: ({finished}) => {
        clearInteractionHandle(SCREEN_PLAYER)
        if (finished) setRest(isVisible ? 'raised' : 'away')
      },
    })
  }, [isVisible, travel, offset])

  return {offset, isRaised: rest === 'raised', isAway: rest === 'away' && !isVisible}
}
