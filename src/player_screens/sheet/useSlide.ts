import {useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'
import {clearInteractionHandle} from '#/core/interactions'
import {SCREEN_PLAYER} from '#/core/names/routes'
import {startSpringAnimation} from '#/design/animations'

/** Moves the sheet between its place and just below the screen, where `isAway` tells that it has come to rest. */
export function useSlide(isVisible: boolean) {
  const travel = deviceInfo.height + useSafeAreaInsets().top
  const offset = useRef(new Animated.Value(travel)).current
  const [isLowered, setIsLowered] = useState(true)

  useEffect(() => {
    if (isVisible) setIsLowered(false)
    startSpringAnimation({
      value: offset,
      toValue: isVisible ? 0 : travel,
      useNativeDriver: true,
      callback: ({finished}) => {
        clearInteractionHandle(SCREEN_PLAYER)
        if (finished && !isVisible) setIsLowered(true)
      },
    })
  }, [isVisible, travel, offset])

  return {offset, isAway: isLowered && !isVisible}
}
