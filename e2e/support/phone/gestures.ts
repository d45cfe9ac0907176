import {setTimeout as sleep} from 'node:timers/promises'
import type {Phone} from './phone'
import {type Drawn, sceneOf, touched} from './scene'
import {isScroll, propsOf, type ShadowNode} from './tree'
import {contentOf, scrollEvent, scrollTo, selectPage} from './views'

export type Point = {x: number; y: number}

/** Sends the touches of one finger to the script. */
export function fingerOn(phone: Phone, {node, box}: Drawn) {
  return (type: string, {x, y}: Point, isOver = false) => {
    const touch = {
      identifier: 1,
      pageX: x,
      pageY: y,
      locationX: x - box.x,
      locationY: y - box.y,
      screenX: x,
      screenY: y,
      target: node.family.tag,
      timestamp: performance.now(),
      force: 0,
    }
    phone.tree.emit(node, type, {...touch, touches: isOver ? [] : [touch], changedTouches: [touch], targetTouches: isOver ? [] : [touch]}, 1)
  }
}

/** What a native view does with a finger that it has taken over from the script. `by` is the distance since the touch began. */
type Gesture = {move(by: Point): void; end(by: Point): void}

const SLOP = 10 // points; a shorter movement is a press
const STEPS = 8
const FRAME_MS = 16
const REFRESH_DISTANCE = 120

/** The direction in which a scroll view can follow the finger. iOS lets vertical ones bounce at their ends. */
function canScroll({os}: Phone, {props, family}: ShadowNode, by: Point): boolean {
  if (props.scrollEnabled === false) return false
  const {contentSize, layoutMeasurement} = scrollEvent(family)
  const isHorizontal = contentSize.width > layoutMeasurement.width + 1
  if (Math.abs(by.x) > Math.abs(by.y) !== isHorizontal) return false
  if (os === 'ios' && props.bounces !== false && !isHorizontal) return true
  return isHorizontal || contentSize.height > layoutMeasurement.height + 1
}

function scroll(phone: Phone, node: ShadowNode): Gesture {
  const {family} = node
  const start = {...family.scroll}
  const emit = (type: string, velocity = {x: 0, y: 0}) =>
    phone.tree.emit(node, type, {...scrollEvent(family), velocity, responderIgnoreScroll: phone.os === 'android'})
  emit('topScrollBeginDrag')
  return {
    move(by) {
      scrollTo(phone, node, start.x - by.x, start.y - by.y)
      // Only iOS shows that the content is pulled beyond its start, and gives way by half.
      const pulled = start.y - by.y
      if (phone.os === 'android' || pulled >= 0) return
      family.scroll = {x: family.scroll.x, y: pulled / 2}
      emit('topScroll')
    },
    end(by) {
      const speed = {x: Math.sign(-by.x), y: Math.sign(-by.y)}
      emit('topScrollEndDrag', speed)
      emit('topMomentumScrollBegin')
      const refresh = node.children.find(child => child !== contentOf(node))
      if (refresh && family.scroll.y < -REFRESH_DISTANCE / 2) phone.tree.emit(refresh, 'topRefresh')
      const {snapToInterval: interval = 0} = node.props
      const snapped = interval ? Math.round(family.scroll.x / interval) * interval : family.scroll.x
      scrollTo(phone, node, snapped, family.scroll.y)
      phone.engine.later(() => emit('topMomentumScrollEnd'), 3 * FRAME_MS)
    },
  }
}

function turnPages(phone: Phone, node: ShadowNode): Gesture {
  return {
    move: () => undefined,
    end({x}) {
      const page = node.family.state.page + Math.sign(-x)
      if (page >= 0 && page < node.children.length) selectPage(phone, node, page)
    },
  }
}

function slide(phone: Phone, {node, box}: Drawn): Gesture {
  const {minimumValue = 0, maximumValue = 1, value = minimumValue, step = 0} = node.props
  const change = phone.os === 'ios' ? 'topRNCSliderValueChange' : 'topChange'
  let current = value
  phone.tree.emit(node, 'topRNCSliderSlidingStart', {value})
  return {
    move({x}) {
      const exact = Math.min(Math.max(value + (x / box.width) * (maximumValue - minimumValue), minimumValue), maximumValue)
      current = step ? Math.round(exact / step) * step : exact
      phone.tree.emit(node, change, {value: current})
    },
    end: () => phone.tree.emit(node, 'topRNCSliderSlidingComplete', {value: current}),
  }
}

/** The innermost native view that follows this movement. */
function takeOver(phone: Phone, view: Drawn | null, by: Point): Gesture | undefined {
  for (let at = view; at; at = at.above) {
    const {node} = at
    if (node.view === 'RNCSlider' && Math.abs(by.x) > Math.abs(by.y)) return slide(phone, at)
    if (isScroll(node) && canScroll(phone, node, by)) return scroll(phone, node)
    if (node.view === 'RNCViewPager' && Math.abs(by.x) > Math.abs(by.y) && propsOf(node).scrollEnabled !== false) return turnPages(phone, node)
    // Android's refresh control is around its list.
    if (node.view === 'AndroidSwipeRefreshLayout' && by.y > 0)
      return {move: () => undefined, end: ({y}) => y > REFRESH_DISTANCE && phone.tree.emit(node, 'topRefresh')}
  }
  return undefined
}

/** Drags a finger over the screen. If a native view can follow it, the script's touch is cancelled, unless the script has claimed it before. */
export async function drag(phone: Phone, from: Point, by: Point): Promise<void> {
  const view = touched(sceneOf(phone), from)
  if (!view) return
  const send = fingerOn(phone, view)
  const at = (share: number) => ({x: from.x + by.x * share, y: from.y + by.y * share})
  let gesture: Gesture | undefined
  send('topTouchStart', from)
  for (let step = 1; step <= STEPS; step++) {
    await sleep(FRAME_MS)
    const moved = {x: (by.x * step) / STEPS, y: (by.y * step) / STEPS}
    if (!gesture && !phone.tree.isTouchClaimed && Math.hypot(moved.x, moved.y) > SLOP) {
      gesture = takeOver(phone, view, moved)
      if (gesture) send('topTouchCancel', at(step / STEPS), true)
    }
    if (gesture) gesture.move(moved)
    else send('topTouchMove', at(step / STEPS))
  }
  if (gesture) gesture.end(by)
  else send('topTouchEnd', at(1), true)
  await sleep(FRAME_MS)
}
