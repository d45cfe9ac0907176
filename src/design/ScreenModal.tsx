import {useEffect, useEffectEvent} from 'react'
import {Modal, type ModalProps} from 'react-native'
import {clearances} from '#/data/modal/modal'
import {SecondPressShield} from './SecondPressShield'

/** A modal that its own screen opens, over everything. It goes as if by the back key when the listener is wanted elsewhere. */
export function ScreenModal({visible = true, onRequestClose, children, ...props}: ModalProps & {onRequestClose: () => void}) {
  const close = useEffectEvent(onRequestClose)
  useEffect(() => (visible ? clearances.add(() => close()) : undefined), [visible])
  return (
    <Modal {...props} visible={visible} onRequestClose={onRequestClose}>
      {children}
      <SecondPressShield isOnTop />
    </Modal>
  )
}
