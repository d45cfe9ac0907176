import {type ComponentRef, useEffectEvent, useLayoutEffect, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {client} from './client'
import type {PlayerSurfaceProps} from './contract'
import {showIn} from './mediaElement'

export function PlayerSurface({onPlayerReady, style, children}: PlayerSurfaceProps) {
  const container = useRef<ComponentRef<typeof View>>(null)
  const reportReady = useEffectEvent(onPlayerReady)
  useLayoutEffect(() => {
    const hide = showIn(container.current as unknown as HTMLElement)
    reportReady(client)
    return hide
  }, [])
  return (
    <View style={style}>
      <View ref={container} style={StyleSheet.absoluteFill} />
      {children}
    </View>
  )
}
