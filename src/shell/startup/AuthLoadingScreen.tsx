import {useEffect, useId} from 'react'
import {StyleSheet, View} from 'react-native'
import {SCREEN_AUTH_LOADING} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {setCurrentScreen} from '#/navigation/currentScreen'
import {phone} from '#/platform/phone/phone'
import {Defs, LinearGradient, Rect, Stop, Svg} from '#/platform/svg/svg'

/** Shown while startup restores the stored data. On Android the native boot splash still covers it. */
export function AuthLoadingScreen() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(setCurrentScreen(SCREEN_AUTH_LOADING))
  }, [dispatch])

  return <LoadingView />
}

const LoadingView = () => <View style={styles.screen}>{phone.os === 'ios' && <SplashBG />}</View>

function SplashBG() {
  const [lower, upper] = [useId(), useId()]
  const area = {width: 414, height: 896}
  return (
    <Svg {...area} style={StyleSheet.absoluteFill}>
      <Defs>
        <LinearGradient id={lower} gradientUnits="userSpaceOnUse" x1={207} y1={0} x2={207} y2={896}>
          <Stop offset={0} stopColor="#0F2C30" stopOpacity={0} />
          <Stop offset={0.661} stopColor="#0F2C30" stopOpacity={0.3} />
          <Stop offset={1} stopColor="#0F2C30" stopOpacity={1} />
        </LinearGradient>
        <LinearGradient id={upper} gradientUnits="userSpaceOnUse" x1={207} y1={0} x2={207} y2={896}>
          <Stop offset={0} stopColor="#005A69" stopOpacity={1} />
          <Stop offset={0.331} stopColor="#005A69" stopOpacity={0.6} />
          <Stop offset={1} stopColor="#005A69" stopOpacity={0} />
        </LinearGradient>
      </Defs>
      <Rect {...area} fill="#0F2D32" />
      <Rect {...area} fill={`url(#${lower})`} />
      <Rect {...area} fill={`url(#${upper})`} />
    </Svg>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.PrimaryBackground},
})
