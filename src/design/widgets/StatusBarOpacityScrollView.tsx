import {useState} from 'react'
import {Animated, ScrollView, type ScrollViewProps, StyleSheet} from 'react-native'
import {deviceInfo} from '#/core/deviceInfo'
import {colors} from '#/design/tokens/colors'

/** A scroll view that darkens its content behind the status bar on iOS. */
export function StatusBarOpacityScrollView({children, ...scroll}: ScrollViewProps) {
  const [offset] = useState(() => new Animated.Value(0))
  if (deviceInfo.platform !== 'ios') return <ScrollView {...scroll}>{children}</ScrollView>

  const opacity = offset.interpolate({inputRange: [0, 50], outputRange: [0, 0.3], extrapolate: 'clamp'})
  return (
    <>
      <Animated.View pointerEvents="none" style={[styles.strip, {height: deviceInfo.isIphoneXOrAbove ? 34 : 20, opacity}]} />
      <ScrollView {...scroll} scrollEventThrottle={16} onScroll={Animated.event([{nativeEvent: {contentOffset: {y: offset}}}], {useNativeDriver: false})}>
        {children}
      </ScrollView>
    </>
  )
}

const styles = StyleSheet.create({strip: {position: 'absolute', top: 0, width: '100%', zIndex: 3, backgroundColor: colors.Black}})
