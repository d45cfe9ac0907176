import {useEffect, useEffectEvent} from 'react'
import {Modal, type ModalProps, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {onClearScreen} from '#/data/modal/modal'
import {phone} from '#/platform/phone/phone'
import {SecondPressShield} from './SecondPressShield'
import {ToastNotifications} from './toasts/ToastNotifications'

/** A React Native `Modal` that a screen renders itself. It closes when the app navigates elsewhere, for example through a deep link. */
export function ScreenModal({visible = true, onRequestClose, children, ...props}: ModalProps & {onRequestClose: () => void}) {
  const close = useEffectEvent(onRequestClose)
  useEffect(() => (visible ? onClearScreen.add(() => close()) : undefined), [visible])
  // On Android its window reaches behind the navigation bar, while the app ends above it.
  const insets = useSafeAreaInsets()
  const bottom = phone.os === 'android' ? insets.bottom : 0
  return (
    <Modal {...props} visible={visible} onRequestClose={onRequestClose}>
      {children}
      <View style={[StyleSheet.absoluteFill, styles.toasts, {bottom}]}>
        <ToastNotifications />
      </View>
      <SecondPressShield isOnTop />
    </Modal>
  )
}

const styles = StyleSheet.create({toasts: {pointerEvents: 'box-none'}})
