import {useEffect, useEffectEvent, useState} from 'react'
import {Animated, StyleSheet, TouchableOpacity, View} from 'react-native'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {DEFAULT_ANIMATION_MS, startAnimationWithTiming} from '#/design/animations'
import {TouchableText} from '#/design/primitives/TouchableText'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {Alert} from './Alert'
import {BoldClose} from './BoldClose'
import {type Toast, toastTypes} from './contexts'
import {Success} from './Success'

const OFF_SCREEN = -100
const LOWEST = 30
const BAR_STEP = 60
/** The two buttons are 8 apart, so each gets half of the gap. */
const SLOP = {top: 16, bottom: 16, left: 4, right: 4}

type ToastNotificationProps = {toast: Toast; index: number; close: () => void}

export function ToastNotification({toast, index, close}: ToastNotificationProps) {
  const {type, text, button, closeTime = 3000, closeAutomatically = true} = toast
  const isError = type === toastTypes.error
  const hasLargeText = phone.fontScale() > 1
  const [bottom] = useState(() => new Animated.Value(OFF_SCREEN))
  const [isClosing, setIsClosing] = useState(false)
  const target = isClosing ? OFF_SCREEN : LOWEST + BAR_STEP * index

  useEffect(() => startAnimationWithTiming(bottom, {toValue: target}), [bottom, target])

  const onClosed = useEffectEvent(close)
  useEffect(() => {
    if (!isClosing && !closeAutomatically) return
    const timer = isClosing ? setTimeout(() => onClosed(), DEFAULT_ANIMATION_MS) : setTimeout(() => setIsClosing(true), closeTime)
    return () => clearTimeout(timer)
  }, [isClosing, closeAutomatically, closeTime])

  const startClosing = () => setIsClosing(true)
  const onAction = () => {
    if (isClosing) return
    startClosing()
    button?.onPress()
  }

  return (
    <Animated.View accessible={false} style={[styles.bar, isError && styles.errorBar, {bottom}]} testID={`$toast-container-${index}`}>
      <View style={styles.content}>
        <View style={styles.icon}>{isError ? <Alert color={colors.ErrorToast} /> : <Success color={colors.Success} />}</View>
        <Text
          textStyle="condensed14semibold"
          style={[styles.message, hasLargeText && styles.tight]}
          // A single line would shrink a long message, for exactly the users who need large text.
          numberOfLines={hasLargeText ? 2 : 1}
          adjustsFontSizeToFit
          // It is semibold already, and the wider bold font would make it shrink.
          ignoreBoldTextFromAccessibility
          accessibilityRole={AccessibilityRole.ALERT}
          testID={`toast-message-${index}`}
        >
          {text}
        </Text>
        {button && (
          <TouchableText
            text={button.label}
            onPress={onAction}
            hitSlop={SLOP}
            textStyle={[styles.action, button.labelStyle]}
            containerStyle={styles.actionBox}
            testID={`toast-action-button-${index}`}
          />
        )}
      </View>
      <TouchableOpacity
        onPress={startClosing}
        hitSlop={SLOP}
        style={styles.close}
        accessibilityLabel="Close"
        accessibilityHint="Close toast notification"
        accessibilityRole={AccessibilityRole.BUTTON}
        testID={`toast-message-close-button-${index}`}
      >
        <BoldClose color={colors.ModalDarkText} />
      </TouchableOpacity>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    alignSelf: 'center',
    width: '90%',
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    backgroundColor: colors.ToastBackgroundSuccess,
    borderRadius: 4,
    boxShadow: `0px 2px 4px ${colors.Black40}`,
    zIndex: PLAYER_Z_INDICIES.TOAST,
  },
  errorBar: {backgroundColor: colors.ToastBackgroundError},
  content: {flex: 1, flexDirection: 'row', alignItems: 'center', marginRight: 8},
  icon: {width: 24, height: 24, marginRight: 10, alignItems: 'center', justifyContent: 'center'},
  message: {maxWidth: '85%', flexShrink: 1, color: colors.Black},
  // Two lines of the largest text fill the bar.
  tight: {lineHeight: 16},
  actionBox: {alignItems: 'center', justifyContent: 'center'},
  action: {paddingLeft: 5, color: colors.SecondaryBackground, textDecorationLine: 'underline'},
  close: {width: 16, height: 16},
})
