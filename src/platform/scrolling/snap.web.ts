import {useCallback, useEffect, useEffectEvent, useRef} from 'react'
import type {Off} from '../contract'
import type {UsePullDown, UseSnap} from './contract'
import {trackPulls} from './pull'

const SCROLL_END_MS = 100
const PULL_DISTANCE = 100

/** Attaches event listeners to the list's DOM element, so that the list can have its own `style` and `onScroll`. */
function useElement(attach: (element: HTMLElement) => Off) {
  const attached = useRef<{element: HTMLElement; off: Off} | null>(null)
  const attachListeners = useEffectEvent(attach)
  useEffect(() => () => attached.current?.off(), [])
  return useCallback(({nativeEvent: {target: element}}: {nativeEvent: {target: HTMLElement}}) => {
    if (attached.current?.element === element) return
    attached.current?.off()
    attached.current = {element, off: attachListeners(element)}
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
      timer = setTimeout(() => rest(horizontal ? element.scrollLeft : element.scrollTop), SCROLL_END_MS)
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
  return {onLayout: useElement(element => trackPulls(element, {onEnd: distance => distance > PULL_DISTANCE && pulled()}))}
}
