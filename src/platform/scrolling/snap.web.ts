import {useCallback, useEffect, useEffectEvent, useRef} from 'react'
import type {Off} from '../contract'
import type {UsePullDown, UseSnap} from './contract'
import {followPulls} from './pull'

const RESTS_AFTER_MS = 100
const FAR_ENOUGH = 100

/** Works on the list's element, so that the list keeps `style` and `onScroll` for itself. */
function useElement(attach: (element: HTMLElement) => Off) {
  const attached = useRef<{element: HTMLElement; off: Off} | null>(null)
  const begin = useEffectEvent(attach)
  useEffect(() => () => attached.current?.off(), [])
  return useCallback(({nativeEvent: {target: element}}: {nativeEvent: {target: HTMLElement}}) => {
    if (attached.current?.element === element) return
    attached.current?.off()
    attached.current = {element, off: begin(element)}
  }, [])
}

export const useSnap: UseSnap = ({interval, align = 'start', onRest}) => {
  const rest = useEffectEvent(onRest)
  const onLayout = useElement(element => {
    const horizontal = getComputedStyle(element).overflowX === 'auto'
    if (interval > 0) element.style.scrollSnapType = horizontal ? 'x mandatory' : 'y mandatory'
    let timer: ReturnType<typeof setTimeout> | undefined
    const scrolled = () => {
      clearTimeout(timer)
      timer = setTimeout(() => rest(horizontal ? element.scrollLeft : element.scrollTop), RESTS_AFTER_MS)
    }
    element.addEventListener('scroll', scrolled)
    return () => {
      clearTimeout(timer)
      element.removeEventListener('scroll', scrolled)
    }
  })
  return {list: {onLayout}, item: {scrollSnapAlign: align} as object}
}

export const usePullDown: UsePullDown = onPull => {
  const pulled = useEffectEvent(onPull)
  return {onLayout: useElement(element => followPulls(element, {onEnd: distance => distance > FAR_ENOUGH && pulled()}))}
}
