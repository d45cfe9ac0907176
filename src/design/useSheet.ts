import {useCallback, useContext, useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {ModalContext, useModalBack} from '#/data/modal/ModalContext'
import {startSpringAnimation} from './animations'

/** Animates a bottom sheet: slides it up on mount; `close` slides it down and then removes its modal. */
export function useSheet(height: number) {
  const modal = useContext(ModalContext)
  const offset = useRef(new Animated.Value(height)).current
  const [isClosing, setIsClosing] = useState(false)
  useEffect(() => startSpringAnimation({value: offset, toValue: 0, useNativeDriver: true}), [offset])

  const close = useCallback(() => {
    setIsClosing(true)
    modal?.startClosing()
    startSpringAnimation({value: offset, toValue: height, useNativeDriver: true, callback: () => modal?.remove()})
  }, [modal, offset, height])

  useModalBack(close)
  return {offset, isClosing, close}
}
