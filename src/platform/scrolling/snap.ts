import {useRef} from 'react'
import {type NativeScrollEvent, type NativeSyntheticEvent, Platform} from 'react-native'
import type {UsePullDown, UseSnap} from './contract'

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>

const PULL_DISTANCE = 100 // points beyond the top, where the system allows overscroll

export const useSnap: UseSnap = ({interval, align = 'start', onRest}) => {
  const rest = ({nativeEvent: {contentOffset}}: ScrollEvent) => onRest(contentOffset.x || contentOffset.y)
  const snapping = interval > 0 && {snapToInterval: interval, snapToAlignment: align, decelerationRate: 'fast'}
  // If the list is not moving when it is released, `onMomentumScrollEnd` doesn't fire.
  const release = (event: ScrollEvent) => {
    const {x = 0, y = 0} = event.nativeEvent.velocity ?? {}
    if (x === 0 && y === 0) rest(event)
  }
  return {list: {...snapping, onScrollEndDrag: release, onMomentumScrollEnd: rest}, item: {}}
}

export const usePullDown: UsePullDown = onPull => {
  const startedAt = useRef<number | null>(null)
  return {
    onScrollBeginDrag(event: ScrollEvent) {
      startedAt.current = event.nativeEvent.contentOffset.y
    },
    onScrollEndDrag({nativeEvent: {contentOffset, velocity}}: ScrollEvent) {
      const fromTop = startedAt.current === 0
      startedAt.current = null
      // Android has no overscroll: there only the velocity shows that the list was pulled.
      const pulled = Platform.OS === 'ios' ? contentOffset.y < -PULL_DISTANCE : contentOffset.y === 0 && velocity?.y !== 0
      if (fromTop && pulled) onPull()
    },
  }
}
