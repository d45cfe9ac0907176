import type {Engine, Loose} from './engine'
import type {Fonts} from './font'
import {applyStyle, calculate, createYogaNode, type YogaNode} from './layout'
import {layOut, type Paragraph, piecesOf, textScale} from './paragraph'

export type Props = Record<string, Loose>
export type Box = {x: number; y: number; width: number; height: number}

/** The native state of a view, shared by all versions of its shadow node. */
export type Family = {
  tag: number
  handle: Loose
  /** The mounted version. Null before mount and after unmount. */
  shown: ShadowNode | null
  parent: Family | null
  yoga: YogaNode | null
  frame: Box
  scroll: {x: number; y: number}
  /** Properties set with `setNativeProps`, until React's renderer sets them again. */
  direct: Props
  /** Properties set by Reanimated. They override those of React's renderer. */
  reanimated: Props
  /** Properties set by animations with the native driver. They override the others, but `measure` does not know them. */
  animated: Props
  /** Layout properties set by the native side, such as safe area insets or the size of a modal. */
  own: Props
  paragraph?: Paragraph
  /** Other state of the native view, such as the typed text. */
  state: Props
}

/** One version of a view, created by React's Fabric renderer. Immutable once it is mounted. */
export type ShadowNode = {view: string; props: Props; children: ShadowNode[]; family: Family; [HOST_OBJECT]: true}

/** Marks native objects for Reanimated, which passes them between engines by reference. */
const HOST_OBJECT = 'REANIMATED_MAGIC_KEY'

const INPUTS = new Set(['AndroidTextInput', 'RCTSinglelineTextInputView', 'RCTMultilineTextInputView'])

export const isText = (node: ShadowNode) => node.view === 'RCTText'
export const isInput = (node: ShadowNode) => INPUTS.has(node.view)
export const isWindow = (node: ShadowNode) => node.view === 'RCTModalHostView' || node.view === 'ModalHostView'
export const isScroll = (node: ShadowNode) => node.view === 'RCTScrollView' || node.view === 'AndroidHorizontalScrollView'

const measuredPropsOf = ({props, family}: Pick<ShadowNode, 'props' | 'family'>): Props => ({...props, ...family.direct, ...family.reanimated})
export const propsOf = ({props, family}: ShadowNode): Props => ({...measuredPropsOf({props, family}), ...family.animated})

export type Insets = {top: number; bottom: number; left: number; right: number}
export type Screen = {width: number; height: number; fontScale: number; insets: Insets}

/** The native side of React Native's renderer: mounts and lays out the views, and sends events to the script. */
export class Tree {
  root: ShadowNode
  private dispatch: ((handle: Loose, type: string, payload: Loose) => void) | null = null
  private priority = 0
  private readonly families = new Map<number, Family>()
  private readonly changed = new Set<Family>()
  // Set by views.ts, for the behaviour of each kind of view:
  onMounted?: (node: ShadowNode) => void
  onPlaced?: (node: ShadowNode) => void
  onUpdated?: (node: ShadowNode, last: ShadowNode) => void
  onRemoved?: (node: ShadowNode) => void
  onChildren?: (node: ShadowNode) => void
  onPressed?: (node: ShadowNode) => void
  onCommand?: (node: ShadowNode, name: string, args: Loose[]) => void
  /** Animations receive the events of a view before the script. */
  onEvent?: (family: Family, type: string, payload: object) => void
  commits = 0
  /** Whether a view of the script keeps the native views from taking over the current touch. */
  isTouchClaimed = false

  constructor(
    private readonly engine: Engine,
    private readonly fonts: Fonts,
    readonly screen: Screen,
  ) {
    this.root = this.create(1, 'RootView', {}, null)
    this.root.family.shown = this.root
    this.root.family.yoga = createYogaNode()
  }

  private create(tag: number, view: string, props: Props, handle: Loose): ShadowNode {
    const family: Family = {
      tag,
      handle,
      shown: null,
      parent: null,
      yoga: null,
      frame: {x: 0, y: 0, width: 0, height: 0},
      scroll: {x: 0, y: 0},
      direct: {},
      reanimated: {},
      animated: {},
      own: {},
      state: {},
    }
    this.families.set(tag, family)
    return {view, props: withoutNulls(props), children: [], family, [HOST_OBJECT]: true}
  }

  /** The `nativeFabricUIManager` that React's renderer calls. */
  binding(): Loose {
    const clone = (node: ShadowNode, props: Props | undefined, children: ShadowNode[] | undefined): ShadowNode => {
      for (const name in props) delete node.family.direct[name]
      return {...node, props: props ? withoutNulls({...node.props, ...props}) : node.props, children: children ?? node.children}
    }
    return {
      createNode: (tag: number, view: string, _root: number, props: Props, handle: Loose) => this.create(tag, view, props ?? {}, handle),
      cloneNode: (node: ShadowNode) => clone(node, undefined, undefined),
      cloneNodeWithNewChildren: (node: ShadowNode, children?: ShadowNode[]) => clone(node, undefined, children ?? []),
      cloneNodeWithNewProps: (node: ShadowNode, props: Props) => clone(node, props, undefined),
      cloneNodeWithNewChildrenAndProps: (node: ShadowNode, a: Loose, b?: Props) => (b === undefined ? clone(node, a, []) : clone(node, b, a)),
      createChildSet: () => [],
      appendChild: (parent: ShadowNode, child: ShadowNode) => void parent.children.push(child),
      appendChildToSet: (set: ShadowNode[], child: ShadowNode) => void set.push(child),
      completeRoot: (_root: number, children: ShadowNode[]) => this.commit(children),
      registerEventHandler: (handler: (handle: Loose, type: string, payload: Loose) => void) => {
        this.dispatch = handler
      },
      dispatchCommand: (node: ShadowNode, name: string, args: Loose[]) => this.onCommand?.(node.family.shown ?? node, name, args),
      setNativeProps: (node: ShadowNode, props: Props) => this.setDirectly(node.family, 'direct', props),
      setIsJSResponder: (_node: ShadowNode, isResponder: boolean, blocksNative: boolean) => {
        this.isTouchClaimed = isResponder && blocksNative
      },
      sendAccessibilityEvent: () => undefined,
      configureNextLayoutAnimation: (_how: Loose, done?: () => void) => void (done && this.engine.later(done)),
      findNodeAtPoint: () => {
        throw new Error('findNodeAtPoint has no stand-in: add it to e2e/support/phone/tree.ts')
      },
      findShadowNodeByTag_DEPRECATED: (tag: number) => this.families.get(tag)?.shown ?? null,
      getRelativeLayoutMetrics: (node: ShadowNode, above: ShadowNode) => {
        const [inner, outer] = [this.measuredBoxOf(node.family), this.measuredBoxOf(above.family)]
        return this.engine.own({left: inner.x - outer.x, top: inner.y - outer.y, width: inner.width, height: inner.height})
      },
      unstable_getCurrentEventPriority: () => this.priority,
      unstable_DefaultEventPriority: 0,
      unstable_DiscreteEventPriority: 1,
      unstable_ContinuousEventPriority: 2,
      unstable_IdleEventPriority: 3,
      ...this.measures(),
    }
  }

  measures() {
    const CONTAINS = 8 | 2
    const CONTAINED_BY = 16 | 4
    const isIn = (family: Family, outer: Family) => {
      for (let at = family.parent; at; at = at.parent) if (at === outer) return true
      return false
    }
    return {
      /** How the second view lies to the first. The script finds out with it which views a finger may leave to others. */
      compareDocumentPosition: ({family}: ShadowNode, {family: other}: ShadowNode) => (isIn(other, family) ? CONTAINED_BY : isIn(family, other) ? CONTAINS : 0),
      measure: (node: ShadowNode, callback: (...box: number[]) => void) => {
        const {frame} = node.family
        const {x, y, width, height} = this.measuredBoxOf(node.family)
        callback(frame.x, frame.y, width, height, x, y)
      },
      measureInWindow: (node: ShadowNode, callback: (...box: number[]) => void) => {
        const {x, y, width, height} = this.measuredBoxOf(node.family)
        callback(x, y, width, height)
      },
      measureLayout: (node: ShadowNode, above: ShadowNode, fail: () => void, callback: (...box: number[]) => void) => {
        if (!node.family.shown || !above.family.shown) return fail()
        const [inner, outer] = [this.measuredBoxOf(node.family), this.measuredBoxOf(above.family)]
        callback(inner.x - outer.x, inner.y - outer.y, inner.width, inner.height)
      },
      getBoundingClientRect: (node: ShadowNode) => {
        const {x, y, width, height} = this.measuredBoxOf(node.family)
        return this.engine.own([x, y, width, height])
      },
    }
  }

  /** Sends an event of a view to the script. */
  emit(node: ShadowNode, type: string, payload: object = {}, priority = 0): void {
    if (this.families.get(node.family.tag) !== node.family) return // it has been unmounted, possibly with the whole application
    this.onEvent?.(node.family, type, payload)
    this.engine.enter(() => {
      this.priority = priority
      try {
        this.dispatch?.(node.family.handle, type, this.engine.own({...payload, target: node.family.tag, timeStamp: performance.now()}))
      } finally {
        this.priority = 0
      }
    })
  }

  private commit(children: ShadowNode[]): void {
    const next: ShadowNode = {...this.root, children}
    this.reconcile(next)
    this.root = next
    this.commits++
    this.relayout()
  }

  /** Mounts a new version of a view and of its changed descendants. */
  private reconcile(node: ShadowNode): void {
    const {family} = node
    const last = family.shown
    if (last === node) return
    family.shown = node
    family.yoga ??= createYogaNode()
    this.style(node, last)
    if (last?.children !== node.children) this.updateChildren(node, last?.children ?? [])
    if (last) this.onUpdated?.(node, last)
    else this.onMounted?.(node)
  }

  private style(node: ShadowNode, last: ShadowNode | null): void {
    const {family} = node
    const {yoga} = family
    if (!yoga) return
    const next = {...propsOf(node), ...family.own}
    applyStyle(yoga, next, family.state.styled)
    family.state.styled = next
    if (!last && (isText(node) || isInput(node))) yoga.setMeasureFunc((width, mode) => this.measureText(family, mode === 0 ? Number.POSITIVE_INFINITY : width))
    else if (isText(node) || isInput(node)) yoga.markDirty()
  }

  private updateChildren(node: ShadowNode, last: ShadowNode[]): void {
    const {yoga} = node.family
    if (!yoga) return
    if (isText(node)) {
      yoga.markDirty()
      this.mountNestedTexts(node)
      return
    }
    const kept = new Set(node.children.map(child => child.family))
    const before = last.filter(child => kept.has(child.family))
    const isSame = before.length === node.children.length && before.every((child, at) => child.family === node.children[at]?.family)
    for (const child of last) if (!kept.has(child.family)) this.remove(child, yoga)
    for (const child of node.children) {
      child.family.parent = node.family
      this.reconcile(child)
    }
    if (isSame) return
    for (const child of before) if (child.family.yoga) yoga.removeChild(child.family.yoga)
    node.children.forEach((child, at) => {
      if (child.family.yoga) yoga.insertChild(child.family.yoga, at)
    })
    this.onChildren?.(node)
  }

  /** Nested texts have no layout of their own, but receive events. */
  private mountNestedTexts(node: ShadowNode): void {
    for (const child of node.children) {
      child.family.shown = child
      child.family.parent = node.family
      this.mountNestedTexts(child)
    }
  }

  private remove(node: ShadowNode, from: YogaNode | null): void {
    const {family} = node
    const shown = family.shown ?? node
    if (from && family.yoga) from.removeChild(family.yoga)
    for (const child of shown.children) this.remove(child, isText(shown) ? null : family.yoga)
    family.yoga?.free()
    family.yoga = null
    family.shown = null
    family.state = {}
    this.families.delete(family.tag)
    this.onRemoved?.(node)
  }

  private measureText(family: Family, width: number): {width: number; height: number} {
    const node = family.shown
    if (!node) return {width: 0, height: 0}
    if (isInput(node)) {
      const font = this.fonts.get(node.props.fontFamily, node.props.fontWeight)
      const size = (node.props.fontSize ?? 14) * textScale(node.props, this.screen.fontScale)
      return {width: Number.isFinite(width) ? width : 100, height: (font.ascent + font.descent) * size}
    }
    const paragraph = layOut(piecesOf(node, this.fonts, this.screen.fontScale), width, node.props)
    return {width: Math.min(Math.ceil(paragraph.width * 3) / 3, width), height: paragraph.height}
  }

  /** Recalculates the layout and sends `onLayout` for changed views. */
  relayout(): void {
    const yoga = this.root.family.yoga
    if (!yoga) return
    calculate(yoga, this.screen.width, this.screen.height)
    this.updateFrames(this.root)
    if (this.changed.size === 0) return
    const changed = [...this.changed]
    this.changed.clear()
    this.engine.later(() => {
      for (const family of changed) {
        const node = family.shown
        if (!node) continue
        if (node.props.onLayout) this.emit(node, 'topLayout', {layout: family.frame})
        if (node.props.onTextLayout && family.paragraph) this.emit(node, 'topTextLayout', {lines: textLines(family.paragraph)})
        this.onPlaced?.(node)
      }
    })
  }

  private updateFrames(node: ShadowNode): void {
    const {family} = node
    const {yoga} = family
    if (!yoga?.hasNewLayout()) return
    yoga.markLayoutSeen()
    const {left, top, width, height} = yoga.getComputedLayout()
    const frame = {x: left, y: top, width, height}
    const has = family.frame
    if (isText(node)) {
      family.paragraph = layOut(
        piecesOf(node, this.fonts, this.screen.fontScale),
        width - yoga.getComputedPadding(0) - yoga.getComputedPadding(2) + 0.5,
        node.props,
      )
      this.changed.add(family)
    }
    if (has.x !== left || has.y !== top || has.width !== width || has.height !== height || !family.state.isPlaced) {
      family.frame = frame
      family.state.isPlaced = true
      this.changed.add(family)
    }
    if (!isText(node)) for (const child of node.children) this.updateFrames(child)
  }

  /** Sets properties past React's renderer. */
  setDirectly(family: Family, by: 'direct' | 'reanimated' | 'animated', props: Props): void {
    const node = family.shown
    family[by] = {...family[by], ...props}
    if (!node) return
    this.style(node, node)
    this.scheduleLayout()
  }

  /** Removes the properties that animations have set. */
  clearAnimated(tag: number): void {
    const family = this.families.get(tag)
    if (!family) return
    family.animated = {}
    if (family.shown) this.style(family.shown, family.shown)
    this.scheduleLayout()
  }

  family(tag: number): Family | undefined {
    return this.families.get(tag)
  }

  /** Sets layout properties from the native side. */
  setNativeStyle(node: ShadowNode, props: Props): void {
    node.family.own = {...node.family.own, ...props}
    this.style(node, node)
    this.scheduleLayout()
  }

  private isScheduled = false
  scheduleLayout(): void {
    if (this.isScheduled) return
    this.isScheduled = true
    this.engine.later(() => {
      this.isScheduled = false
      this.relayout()
    })
  }

  /** A view's position on the screen, including the scroll offsets and transforms of its ancestors. */
  boxOf(family: Family, readProps = propsOf): Box {
    const {width, height} = family.frame
    let box = {x: 0, y: 0, width, height}
    for (let at: Family | null = family; at; at = at.parent) {
      const node = at.shown
      if (!node) break
      box = transformed(box, at.frame, readProps(node).transform)
      if (isWindow(node)) break // a modal covers the whole screen
      const above: Family | null = at.parent
      box.x += at.frame.x - (above?.scroll.x ?? 0)
      box.y += at.frame.y - (above?.scroll.y ?? 0)
    }
    return box
  }

  /** Where the script's own tree has the view. An animation with the native driver only arrives there when it ends. */
  private measuredBoxOf = (family: Family): Box => this.boxOf(family, measuredPropsOf)
}

const withoutNulls = (props: Props): Props => {
  const kept: Props = {}
  for (const name in props) if (props[name] !== null && props[name] !== undefined) kept[name] = props[name]
  return kept
}

export function transformed(box: Box, frame: Box, transform: Loose): Box {
  if (!Array.isArray(transform) || transform.length === 0) return box
  const middle = {x: frame.width / 2, y: frame.height / 2}
  let {x, y, width, height} = box
  for (const step of [...transform].reverse()) {
    const scaleX = step.scale ?? step.scaleX ?? 1
    const scaleY = step.scale ?? step.scaleY ?? 1
    x = middle.x + (x - middle.x) * scaleX + share(step.translateX ?? step.translate?.[0], frame.width)
    y = middle.y + (y - middle.y) * scaleY + share(step.translateY ?? step.translate?.[1], frame.height)
    width *= scaleX
    height *= scaleY
  }
  return {x, y, width, height}
}

const share = (value: Loose, whole: number): number => (typeof value === 'string' ? (Number.parseFloat(value) / 100) * whole : (value ?? 0))

function textLines({lines}: Paragraph) {
  let y = 0
  return lines.map(line => {
    const at = {
      text: line.text,
      x: 0,
      y,
      width: line.width,
      height: line.height,
      ascender: line.baseline,
      descender: line.height - line.baseline,
      capHeight: 0,
      xHeight: 0,
    }
    y += line.height
    return at
  })
}
