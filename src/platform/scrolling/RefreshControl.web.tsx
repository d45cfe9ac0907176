import {type ComponentRef, type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react'
import {ActivityIndicator, StyleSheet, View} from 'react-native'
import type {RefreshControlProps} from './contract'
import {trackPulls} from './pull'

const REFRESH_DISTANCE = 60

/** React Native passes the scroll view as child, and its style: without that style the list would have no height. */
export function RefreshControl({
  refreshing,
  onRefresh,
  enabled = true,
  tintColor = '#fff',
  style,
  children,
  testID,
}: RefreshControlProps & {children?: ReactNode}) {
  const outer = useRef<ComponentRef<typeof View>>(null)
  const [pulled, setPulled] = useState(0)
  const end = useEffectEvent((distance: number) => {
    setPulled(0)
    if (distance >= REFRESH_DISTANCE && !refreshing) onRefresh?.()
  })

  useEffect(() => {
    const scroller = (outer.current as unknown as HTMLElement | null)?.firstElementChild
    if (!enabled || !(scroller instanceof HTMLElement)) return
    return trackPulls(scroller, {onMove: setPulled, onEnd: distance => end(distance)})
  }, [enabled])

  const shown = refreshing ? 1 : Math.min(1, pulled / REFRESH_DISTANCE)
  return (
    <View ref={outer} style={style} testID={testID}>
      {children}
      {shown > 0 && (
        <View style={[styles.spinner, {opacity: shown, transform: [{translateY: shown * 16}]}]}>
          <ActivityIndicator color={tintColor} animating={refreshing} hidesWhenStopped={false} accessibilityLabel="Refreshing" />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({spinner: {position: 'absolute', top: 0, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none'}})
