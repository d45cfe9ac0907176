import type {Off} from '../contract'

type Point = {clientX: number; clientY: number}
type Pull = {onMove?(distance: number): void; onEnd(distance: number): void}

const DRAG_THRESHOLD = 8 // points; before that it may still be a tap
const DRAGGABLE = 'input, textarea, [role="slider"], [role="adjustable"]'

/** Tracks pull gestures at the top of a scroll view, by touch or mouse. Returns a cleanup function. */
export function trackPulls(scroller: HTMLElement, {onMove, onEnd}: Pull): Off {
  const controller = new AbortController()
  const {signal} = controller
  let start: Point | null = null
  let distance = 0

  function startPull(point: Point, target: EventTarget | null) {
    const free = !(target instanceof Element && target.closest(DRAGGABLE))
    start = free && scroller.scrollTop <= 0 ? {clientX: point.clientX, clientY: point.clientY} : null
    distance = 0
  }

  function move(point: Point, event: Event) {
    if (!start) return
    const down = point.clientY - start.clientY
    const sideways = Math.abs(point.clientX - start.clientX)
    if (distance === 0 && Math.max(Math.abs(down), sideways) < DRAG_THRESHOLD) return
    if (distance === 0 && (down <= 0 || sideways > down)) {
      start = null // the user scrolls or drags sideways
      return
    }
    if (event.cancelable) event.preventDefault()
    getSelection()?.removeAllRanges()
    distance = Math.max(1, down)
    onMove?.(distance)
  }

  function end() {
    const pulled = start ? distance : 0
    start = null
    if (pulled === 0) return
    onEnd(pulled)
    // The mouse is still on the card where the pull started: suppresses the click.
    const clickBlocker = new AbortController()
    window.addEventListener('click', event => event.stopPropagation(), {capture: true, signal: clickBlocker.signal})
    setTimeout(() => clickBlocker.abort())
  }

  scroller.addEventListener('touchstart', event => event.touches[0] && startPull(event.touches[0], event.target), {signal, passive: true})
  scroller.addEventListener('touchmove', event => event.touches[0] && move(event.touches[0], event), {signal, passive: false})
  scroller.addEventListener('touchend', end, {signal})
  scroller.addEventListener('touchcancel', end, {signal})
  scroller.addEventListener('mousedown', event => event.button === 0 && startPull(event, event.target), {signal})
  window.addEventListener('mousemove', event => move(event, event), {signal})
  window.addEventListener('mouseup', end, {signal})
  return () => controller.abort()
}
