import type {Loose} from './engine'
import type {Phone} from './phone'
import {type Box, isInput, isScroll, isText, isWindow, type Props, propsOf, type ShadowNode, transformed} from './tree'

/** A rendered view, with its position on the screen and its visible part. `above` is its parent. */
export type Drawn = {node: ShadowNode; props: Props; box: Box; visible: Box; opacity: number; isTouchable: boolean; above: Drawn | null}

/** Transforms a view's coordinates to screen coordinates. */
type Transform = {x: number; y: number; scaleX: number; scaleY: number}

const applyTransform = ({x, y, scaleX, scaleY}: Transform, box: Box): Box => ({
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

const TRANSPARENT = new Set(['transparentModal', 'containedTransparentModal'])

/** The visible children in z-order. Leaves out covered screens and inactive tabs, which the native side detaches. */
function visibleChildren(node: ShadowNode): ShadowNode[] {
  let {children} = node
  if (node.view === 'RNSScreenStack') {
    children = children.filter(({family}) => !family.state.isSwipedAway)
    const last = children.findLastIndex(child => !TRANSPARENT.has(child.props.stackPresentation))
    children = children.slice(Math.max(0, last))
  }
  children = children.filter(
    child => child.props.activityState !== 0 && !isWindow(child) && propsOf(child).display !== 'none' && (propsOf(child).opacity ?? 1) > 0.01,
  )
  const level = (child: ShadowNode): number => propsOf(child).zIndex ?? 0
  return children.some(level) ? [...children].sort((a, b) => level(a) - level(b)) : children
}

/** React Native flattens views that only affect layout. They don't exist natively, so they can't be touched. */
const existsNatively = (node: ShadowNode, props: Props) =>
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

/** All views on the screen, from back to front. */
export function sceneOf(phone: Phone): Drawn[] {
  const all: Drawn[] = []
  const whole = {x: 0, y: 0, width: phone.screen.width, height: phone.screen.height}

  const visit = (node: ShadowNode, transform: Transform, clip: Box, opacity: number, canTouch: boolean, above: Drawn | null): void => {
    const props = propsOf(node)
    const {frame, scroll} = node.family
    const local = transformed({x: 0, y: 0, width: frame.width, height: frame.height}, frame, props.transform)
    const scaleX = frame.width > 0 ? local.width / frame.width : 1
    const scaleY = frame.height > 0 ? local.height / frame.height : 1
    const own: Transform = {
      x: transform.x + (frame.x + local.x) * transform.scaleX,
      y: transform.y + (frame.y + local.y) * transform.scaleY,
      scaleX: transform.scaleX * scaleX,
      scaleY: transform.scaleY * scaleY,
    }
    const box = applyTransform(own, {x: 0, y: 0, width: frame.width, height: frame.height})
    const {pointerEvents = 'auto'} = props
    const isOpen = canTouch && pointerEvents !== 'none'
    const rendered: Drawn = {
      node,
      props,
      box,
      visible: overlap(box, clip),
      opacity: opacity * (props.opacity ?? 1),
      isTouchable: isOpen && pointerEvents !== 'box-none' && existsNatively(node, props),
      above,
    }
    all.push(rendered)
    if (isText(node) || node.view.startsWith('RNSVG')) return
    const clips = isScroll(node) || props.overflow === 'hidden' || props.overflow === 'scroll'
    const inner = {...own, x: own.x - scroll.x * own.scaleX, y: own.y - scroll.y * own.scaleY}
    for (const child of visibleChildren(node))
      visit(child, inner, clips ? rendered.visible : clip, rendered.opacity, isOpen && pointerEvents !== 'box-only', rendered)
  }
  for (const window of [phone.tree.root, ...phone.windows.open]) visit(window, {x: 0, y: 0, scaleX: 1, scaleY: 1}, whole, 1, true, null)
  return all
}

export const textOf = (node: ShadowNode): string => {
  if (node.view === 'RCTRawText') return String(node.props.text ?? '')
  if (isInput(node)) return String(node.family.state.text || '')
  return node.children.map(textOf).join('')
}

/** The accessible name: the label, or else all texts inside. */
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
const isOpaque = ({props, opacity}: Drawn) => alpha(props.backgroundColor) * opacity > 0.9

/** The opaque view that covers this point of a view, if any. */
export const coverOf = (scene: Drawn[], view: Drawn, at: {x: number; y: number}): Drawn | undefined =>
  scene.slice(scene.indexOf(view) + 1).findLast(other => isOpaque(other) && contains(other.visible, at) && !isWithin(other, view))

export function isWithin(view: Drawn, outer: Drawn): boolean {
  for (let at: Drawn | null = view; at; at = at.above) if (at.node.family === outer.node.family) return true
  return false
}

/** Hit test: the view that receives a touch at this point. */
export const touched = (scene: Drawn[], at: {x: number; y: number}): Drawn | undefined => scene.findLast(view => view.isTouchable && contains(view.visible, at))
