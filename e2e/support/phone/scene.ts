import type {Loose} from './engine'
import type {Phone} from './phone'
import {type Box, isInput, isScroll, isText, isWindow, type Props, propsOf, type ShadowNode, transformed} from './tree'

/** A view as it is drawn: where it is, how much of it can be seen, and what may be touched. */
export type Drawn = {node: ShadowNode; props: Props; box: Box; visible: Box; opacity: number; isTouchable: boolean; above: Drawn | null}

/** From a view's own points to those of the screen. */
type Place = {x: number; y: number; scaleX: number; scaleY: number}

const through = ({x, y, scaleX, scaleY}: Place, box: Box): Box => ({
  x: x + box.x * scaleX,
  y: y + box.y * scaleY,
  width: box.width * scaleX,
  height: box.height * scaleY,
})

function overlap(a: Box, b: Box): Box {
  const x = Math.max(a.x, b.x)
  const y = Math.max(a.y, b.y)
  return {x, y, width: Math.max(0, Math.min(a.x + a.width, b.x + b.width) - x), height: Math.max(0, Math.min(a.y + a.height, b.y + b.height) - y)}
}

const contains = ({x, y, width, height}: Box, at: {x: number; y: number}) => at.x >= x && at.x <= x + width && at.y >= y && at.y <= y + height
export const middle = ({x, y, width, height}: Box) => ({x: x + width / 2, y: y + height / 2})

const SEE_THROUGH = new Set(['transparentModal', 'containedTransparentModal'])

/** The parts of a view in the order in which they are drawn. Screens under others, and those of other tabs, are taken away by the phone. */
function drawnChildren(node: ShadowNode): ShadowNode[] {
  let {children} = node
  if (node.view === 'RNSScreenStack') {
    const last = children.findLastIndex(child => !SEE_THROUGH.has(child.props.stackPresentation))
    children = children.slice(Math.max(0, last))
  }
  children = children.filter(
    child =>
      child.props.activityState !== 0 &&
      !(isWindow(child) && child.props.visible === false) &&
      propsOf(child).display !== 'none' &&
      (propsOf(child).opacity ?? 1) > 0.01,
  )
  const level = (child: ShadowNode): number => propsOf(child).zIndex ?? 0
  return children.some(level) ? [...children].sort((a, b) => level(a) - level(b)) : children
}

/** The toolkit leaves views out that only arrange others: nobody can touch those. */
const isReal = (node: ShadowNode, props: Props) =>
  node.view !== 'RCTView' ||
  Object.keys(props).some(
    name =>
      /^(border|background|shadow|outline|on[A-Z]|pointerEvents|nativeID|testID|transform|zIndex|accessib|importantFor|cursor|filter|boxShadow|elevation|focusable)/.test(
        name,
      ) ||
      (name === 'opacity' && props.opacity !== 1) ||
      (name === 'overflow' && props.overflow !== 'visible') ||
      (name === 'collapsable' && props.collapsable === false),
  )

/** All that is on the screen, the lowest first. */
export function sceneOf(phone: Phone): Drawn[] {
  const all: Drawn[] = []
  const windows: ShadowNode[] = []
  const whole = {x: 0, y: 0, width: phone.screen.width, height: phone.screen.height}

  const draw = (node: ShadowNode, place: Place, clip: Box, opacity: number, canTouch: boolean, above: Drawn | null): void => {
    const props = propsOf(node)
    const {frame, scroll} = node.family
    const local = transformed({x: 0, y: 0, width: frame.width, height: frame.height}, frame, props.transform)
    const scaleX = frame.width > 0 ? local.width / frame.width : 1
    const scaleY = frame.height > 0 ? local.height / frame.height : 1
    const own: Place = {
      x: place.x + (frame.x + local.x) * place.scaleX,
      y: place.y + (frame.y + local.y) * place.scaleY,
      scaleX: place.scaleX * scaleX,
      scaleY: place.scaleY * scaleY,
    }
    const box = through(own, {x: 0, y: 0, width: frame.width, height: frame.height})
    const {pointerEvents = 'auto'} = props
    const isOpen = canTouch && pointerEvents !== 'none'
    const drawn: Drawn = {
      node,
      props,
      box,
      visible: overlap(box, clip),
      opacity: opacity * (props.opacity ?? 1),
      isTouchable: isOpen && pointerEvents !== 'box-none' && isReal(node, props),
      above,
    }
    all.push(drawn)
    if (isText(node) || node.view.startsWith('RNSVG')) return
    const clips = isScroll(node) || props.overflow === 'hidden' || props.overflow === 'scroll'
    const inner = {...own, x: own.x - scroll.x * own.scaleX, y: own.y - scroll.y * own.scaleY}
    for (const child of drawnChildren(node)) {
      if (isWindow(child)) windows.push(child)
      else draw(child, inner, clips ? drawn.visible : clip, drawn.opacity, isOpen && pointerEvents !== 'box-only', drawn)
    }
  }
  draw(phone.tree.root, {x: 0, y: 0, scaleX: 1, scaleY: 1}, whole, 1, true, null)
  // Each stands in a window of its own, above everything before it.
  for (let window = windows.shift(); window; window = windows.shift()) draw(window, {x: 0, y: 0, scaleX: 1, scaleY: 1}, whole, 1, true, null)
  return all
}

export const textOf = (node: ShadowNode): string => {
  if (node.view === 'RCTRawText') return String(node.props.text ?? '')
  if (isInput(node)) return String(node.family.state.text || '')
  return node.children.map(textOf).join('')
}

/** What a screen reader would call it: its label, or all the text within. */
export function nameOf({node, props}: Drawn): string {
  if (props.accessibilityLabel) return String(props.accessibilityLabel)
  const texts: string[] = []
  const collect = (part: ShadowNode): void => {
    if (isText(part)) texts.push(textOf(part))
    else if (part !== node && part.props.accessibilityLabel) texts.push(String(part.props.accessibilityLabel))
    else part.children.forEach(collect)
  }
  collect(node)
  return texts.filter(Boolean).join(' ')
}

const alpha = (color: Loose) => (typeof color === 'number' ? (color >>> 24) / 255 : 0)
const hides = ({props, opacity}: Drawn) => alpha(props.backgroundColor) * opacity > 0.9

/** What lies over this point of a view, if anything does. */
export const coverOf = (scene: Drawn[], view: Drawn, at: {x: number; y: number}): Drawn | undefined =>
  scene.slice(scene.indexOf(view) + 1).findLast(other => hides(other) && contains(other.visible, at) && !isWithin(other, view))

export function isWithin(view: Drawn, outer: Drawn): boolean {
  for (let at: Drawn | null = view; at; at = at.above) if (at.node.family === outer.node.family) return true
  return false
}

/** The view that a finger touches here. */
export const touched = (scene: Drawn[], at: {x: number; y: number}): Drawn | undefined => scene.findLast(view => view.isTouchable && contains(view.visible, at))
