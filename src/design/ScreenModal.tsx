import {useEffect, useEffectEvent} from 'react'
import {Modal, type ModalProps} from 'react-native'
import {onClearScreen} from '#/data/modal/modal'
import {SecondPressShield} from './SecondPressShield'

/** A React Native `Modal` that a screen renders itself. It closes when the app navigates elsewhere, for example through a deep link. */
export function ScreenModal({visible = true, onRequestClose, children, ...props}: ModalProps & {onRequestClose: () => void}) {
  const close = useEffectEvent(onRequestClose)
  useEffect(() => (visible ? onClearScreen.add(() => close()) : undefined), [visible])
  return (
    <Modal {...props} visible={visible} onRequestClose={onRequestClose}>
      {children}
      <SecondPressShield isOnTop />
    </Modal>
  )
}
