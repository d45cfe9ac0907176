import {type Ref, useImperativeHandle} from 'react'
import {View} from 'react-native'
import type {VideoViewHandle, VideoViewProps} from './contract'

export function VideoView({ref, style}: VideoViewProps & {ref?: Ref<VideoViewHandle>}) {
  useImperativeHandle(ref, () => ({seek: () => undefined, presentFullscreen: () => undefined, dismissFullscreen: () => undefined}), [])
  return <View style={style} />
}
