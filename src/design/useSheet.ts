import {useCallback, useContext, useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {ModalContext, useModalBack} from '#/data/modal/ModalContext'
import {startSpringAnimation} from './animations'

/** Moves a sheet of this height: it rises when mounted, and once it is down again its modal goes. */
export function useSheet(height: number) {
  const modal = useContext(ModalContext)
  const offset = useRef(new Animated.Value(height)).current
  const [isClosing, setIsClosing] = useState(false)
  useEffect(() => startSpringAnimation({value: offset, toValue: 0, useNativeDriver: true}), [offset])

  const close = useCallback(() => {
    setIsClosing(true)
    modal?.letGo()
    startSpringAnimation({value: offset, toValue: height, useNativeDriver: true, callback: () => modal?.remove()})
  }, [modal, offset, height])

  useModalBack(close)
  return {offset, isClosing, close}
}
