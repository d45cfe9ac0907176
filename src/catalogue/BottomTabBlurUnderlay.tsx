import {BlurView} from 'expo-blur'
import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {BOTTOMNAV_HEIGHT} from '#/navigation/layoutHeights'
import {phone} from '#/platform/phone/phone'
import {BLUR_INTENSITY} from './blur'

/** The background of the transparent tab bar. Rendered by each screen, over its content. */
export const BottomTabBlurUnderlay = memo(() =>
  phone.os === 'ios' ? <BlurView tint="light" intensity={BLUR_INTENSITY} style={[styles.strip, styles.blur]} /> : <View style={[styles.strip, styles.plain]} />,
)

const styles = StyleSheet.create({
  strip: {position: 'absolute', left: 0, right: 0, bottom: 0, height: BOTTOMNAV_HEIGHT},
  blur: {zIndex: 2},
  plain: {zIndex: 1, backgroundColor: colors.SecondaryBackground},
})
