import {type ComponentRef, useEffectEvent, useLayoutEffect, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {client} from './client'
import type {PlayerSurfaceProps} from './contract'
import {showIn} from './mediaElement'

export function PlayerSurface({onPlayerReady, style, children}: PlayerSurfaceProps) {
  const picture = useRef<ComponentRef<typeof View>>(null)
  const tellReady = useEffectEvent(onPlayerReady)
  useLayoutEffect(() => {
    const hide = showIn(picture.current as unknown as HTMLElement)
    tellReady(client)
    return hide
  }, [])
  return (
    <View style={style}>
      <View ref={picture} style={StyleSheet.absoluteFill} />
      {children}
    </View>
  )
}
