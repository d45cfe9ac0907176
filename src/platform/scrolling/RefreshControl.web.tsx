import {type ComponentRef, type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react'
import {ActivityIndicator, StyleSheet, View} from 'react-native'
import type {RefreshControlProps} from './contract'
import {followPulls} from './pull'

const FAR_ENOUGH = 60

/** The toolkit hands us the scroll view as child, and its style: with any other style the list would be 0 high. */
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
    if (distance >= FAR_ENOUGH && !refreshing) onRefresh?.()
  })

  useEffect(() => {
    const scroller = (outer.current as unknown as HTMLElement | null)?.firstElementChild
    if (!enabled || !(scroller instanceof HTMLElement)) return
    return followPulls(scroller, {onMove: setPulled, onEnd: distance => end(distance)})
  }, [enabled])

  const shown = refreshing ? 1 : Math.min(1, pulled / FAR_ENOUGH)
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
