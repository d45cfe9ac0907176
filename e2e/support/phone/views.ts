import type {Loose} from './engine'
import {chooseReceiver} from './modules/casting'
import type {Phone} from './phone'
import {type Drawn, sceneOf, touched} from './scene'
import {type Family, isScroll, propsOf, type ShadowNode} from './tree'

/** The native behaviour of a kind of view. */
type Behaviour = {
  mounted?(phone: Phone, node: ShadowNode): void
  placed?(phone: Phone, node: ShadowNode): void
  updated?(phone: Phone, node: ShadowNode, last: ShadowNode): void
  removed?(phone: Phone, node: ShadowNode): void
  children?(phone: Phone, node: ShadowNode): void
  pressed?(phone: Phone, node: ShadowNode): void
  commands?: Record<string, (phone: Phone, node: ShadowNode, ...args: Loose[]) => void>
}

const plain: Behaviour = {}

/** The content of a scroll view, without its refresh control. */
export const contentOf = (node: ShadowNode | null) => node?.children.find(({view}) => !view.includes('Refresh'))

export const scrollEvent = ({frame, scroll, shown}: Family) => {
  const content = contentOf(shown)?.family.frame
  return {
    contentOffset: scroll,
    contentSize: {width: content?.width ?? 0, height: content?.height ?? 0},
    layoutMeasurement: {width: frame.width, height: frame.height},
    contentInset: {top: 0, bottom: 0, left: 0, right: 0},
    zoomScale: 1,
    velocity: {x: 0, y: 0},
    responderIgnoreScroll: true, // also on iOS, unless the user scrolls
  }
}

export function scrollTo(phone: Phone, node: ShadowNode, x: number, y: number): void {
  const {family} = node
  const {contentSize, layoutMeasurement} = scrollEvent(family)
  const within = (to: number, content: number, window: number) => Math.max(0, Math.min(to, content - window))
  const next = {x: within(x, contentSize.width, layoutMeasurement.width), y: within(y, contentSize.height, layoutMeasurement.height)}
  if (next.x === family.scroll.x && next.y === family.scroll.y) return
  family.scroll = next
  phone.engine.later(() => phone.tree.emit(node, 'topScroll', scrollEvent(family)))
}

const scrollView: Behaviour = {
  placed(phone, node) {
    const {x = 0, y = 0} = node.props.contentOffset ?? {}
    if (!node.family.state.isOpened && (x || y)) scrollTo(phone, node, x, y)
    else scrollTo(phone, node, node.family.scroll.x, node.family.scroll.y) // the content may have become shorter
    node.family.state.isOpened = true
    phone.keyboard.follow()
  },
  commands: {
    scrollTo: (phone, node, x, y) => scrollTo(phone, node, x ?? 0, y ?? 0),
    scrollToEnd: (phone, node) => scrollTo(phone, node, node.view === 'AndroidHorizontalScrollView' || node.props.horizontal ? 1e9 : 0, 1e9),
    flashScrollIndicators: () => undefined,
  },
}

const input: Behaviour = {
  mounted(phone, node) {
    node.family.state.text = node.props.text ?? node.props.defaultValue ?? ''
    if (node.props.autoFocus) phone.engine.later(() => phone.keyboard.open(node))
  },
  removed: (phone, node) => phone.keyboard.lose(node),
  commands: {
    focus: (phone, node) => phone.engine.later(() => phone.keyboard.open(node)),
    blur: (phone, node) => phone.engine.later(() => phone.keyboard.close(node)),
    setTextAndSelection(_phone, node, _count, text) {
      if (typeof text === 'string') node.family.state.text = text
    },
  },
}

async function load(
  phone: Phone,
  node: ShadowNode,
  source: Loose,
  done: (size: {width: number; height: number}) => void,
  failed: (text: string) => void,
): Promise<void> {
  const uri = source?.uri
  if (!uri || node.family.state.source === uri) return
  node.family.state.source = uri
  try {
    const picture = await phone.picture(uri)
    if (node.family.state.source === uri) done(picture)
  } catch (failure) {
    if (node.family.state.source === uri) failed((failure as Error).message)
  }
}

const expoImage: Behaviour = {
  placed(phone, node) {
    const source = [propsOf(node).source].flat()[0]
    void load(
      phone,
      node,
      source,
      ({width, height}) => phone.tree.emit(node, 'topLoad', {cacheType: 'none', source: {url: source.uri, width, height, mediaType: null}}),
      error => phone.tree.emit(node, 'topError', {error}),
    )
  },
}

const image: Behaviour = {
  placed(phone, node) {
    const source = [node.props.source ?? node.props.src].flat()[0]
    void load(
      phone,
      node,
      source,
      ({width, height}) => {
        phone.tree.emit(node, 'topLoad', {source: {...source, width, height}})
        phone.tree.emit(node, 'topLoadEnd')
      },
      error => phone.tree.emit(node, 'topError', {error}),
    )
  },
}

function isIn(family: Family, outer: Family): boolean {
  for (let at: Family | null = family; at; at = at.parent) if (at === outer) return true
  return false
}

const TRANSITION_MS = 100 // shorter than on a phone, to keep the tests fast

const topOf = (stack: ShadowNode) => stack.children.findLast(({view, family}) => view === 'RNSScreen' && !family.state.isSwipedAway)?.family

/** Scroll views that leave the window on iOS report the end of a scroll, even if they were at rest. */
function endScrolls(phone: Phone, node: ShadowNode): void {
  if (phone.os === 'android') return
  if (isScroll(node)) phone.tree.emit(node, 'topMomentumScrollEnd', scrollEvent(node.family))
  for (const child of node.children) endScrolls(phone, child)
}

/** Shows the top screen of the stack, and sends events to it and to the last one. */
function showTop(phone: Phone, node: ShadowNode): void {
  const {engine, tree} = phone
  const {state} = node.family
  const last: Family | undefined = state.top
  const top = topOf(node)
  if (!top || top === last) return
  state.top = top
  const emitTo = (family: Family | undefined, name: string, payload?: object) => family?.shown && tree.emit(family.shown, name, payload)
  const progress = (closing: number, at: number) => ({progress: at, closing, goingForward: 1})
  engine.later(() => {
    phone.keyboard.abandon(family => !!last && isIn(family, last))
    emitTo(last, 'topWillDisappear')
    emitTo(top, 'topWillAppear')
    emitTo(top, 'topTransitionProgress', progress(0, 0))
  })
  engine.later(() => {
    emitTo(top, 'topTransitionProgress', progress(0, 1))
    if (last?.state.isSwipedAway) emitTo(last, 'topDismissed', {dismissCount: 1})
    emitTo(last, 'topDisappear')
    if (last?.shown) endScrolls(phone, last.shown)
    emitTo(top, 'topAppear')
    if (node.family.shown) tree.emit(node.family.shown, 'topFinishTransitioning')
  }, TRANSITION_MS)
}

const stack: Behaviour = {children: showTop}

/** Swipes from the left edge on iOS. This removes the top screen natively, before the script hears of it. A swipe that turns back leaves it there. */
export function swipeBack(phone: Phone, {turnsBack = false} = {}): void {
  const finger = touched(sceneOf(phone), {x: 1, y: phone.screen.height / 2})
  const under = (view?: Drawn | null): ShadowNode | null | undefined =>
    view && (view.node.view === 'RNSScreenStack' && view.node.children.length > 1 ? view.node : under(view.above))
  const stack = under(finger)
  const top = stack && topOf(stack)?.shown
  if (!top || top.props.gestureEnabled === false) return
  if (turnsBack) {
    const below = stack.children.at(-2)
    if (below) phone.tree.emit(below, 'topWillAppear')
    phone.tree.emit(top, 'topWillDisappear')
    phone.engine.later(() => phone.tree.emit(top, 'topGestureCancel'), TRANSITION_MS)
    return
  }
  top.family.state.isSwipedAway = true
  showTop(phone, stack)
}

/** Shows one page and hides the others. */
function turnTo(phone: Phone, node: ShadowNode, page: number): void {
  node.family.state.page = page
  for (const [index, child] of node.children.entries()) phone.tree.setNativeStyle(child, {display: index === page ? 'flex' : 'none'})
}

/** Whether the view is in the window. The native side removes inactive and preloaded tabs from it. */
function isInWindow({family}: ShadowNode): boolean {
  for (let at: Family | null = family; at; at = at.parent) if (!at.shown || at.shown.props.activityState === 0) return false
  return true
}

const FRAME_MS = 16

function reportPage(phone: Phone, {family}: ShadowNode, position: number): void {
  phone.engine.later(() => {
    if (!family.shown) return
    phone.tree.emit(family.shown, 'topPageScroll', {position, offset: 0})
    phone.tree.emit(family.shown, 'topPageSelected', {position})
  })
}

/** Pages are reported from the first frame in the window on. Android also reports the initial one, if the script has selected another before. */
function openPager(phone: Phone, node: ShadowNode): void {
  const {shown, state} = node.family
  if (!shown) return
  if (!isInWindow(node)) return void phone.engine.later(() => openPager(phone, node), FRAME_MS)
  phone.engine.later(() => {
    state.isOpen = true
    const {initialPage = 0} = shown.props
    if (phone.os === 'android' && state.page !== initialPage) reportPage(phone, node, initialPage)
    reportPage(phone, node, state.page)
  }, FRAME_MS)
}

export function selectPage(phone: Phone, node: ShadowNode, page: number): void {
  const {state} = node.family
  if (page === state.page) return
  turnTo(phone, node, page)
  if (state.isOpen) reportPage(phone, node, page)
}

const pager: Behaviour = {
  mounted: (phone, node) => void phone.engine.later(() => openPager(phone, node)),
  children: (phone, node) => turnTo(phone, node, node.family.state.page ?? node.props.initialPage ?? 0),
  commands: {setPage: selectPage, setPageWithoutAnimation: selectPage},
}

const modal: Behaviour = {
  mounted(phone, node) {
    const {width, height} = phone.screen
    phone.tree.setNativeStyle(node, {position: 'absolute', width, height})
    if (node.props.visible !== false) phone.windows.present(node)
  },
  // On iOS the script waits for the end of the dismissal before it unmounts the modal.
  updated(phone, node, last) {
    const [isVisible, wasVisible] = [node, last].map(({props}) => props.visible !== false)
    if (isVisible && !wasVisible) phone.windows.present(node)
    if (!isVisible && wasVisible) phone.windows.dismiss(node)
  },
  removed: (phone, node) => phone.windows.dismiss(node),
}

const castButton: Behaviour = {pressed: phone => void chooseReceiver(phone)}

/** A controlled switch: it sends the new value, and the script then sets the prop. */
const toggle: Behaviour = {
  mounted: (phone, node) => phone.tree.setNativeStyle(node, phone.os === 'ios' ? {width: 51, height: 31} : {width: 47, height: 27}),
  pressed: (phone, node) => phone.tree.emit(node, 'topChange', {value: !(node.props.value ?? node.props.on)}),
  commands: {setValue: () => undefined, setNativeValue: () => undefined},
}

/** The date picker of iOS. */
const dateWheel: Behaviour = {
  mounted(phone, node) {
    phone.tree.setNativeStyle(node, {width: 320, height: 216})
    phone.pickDate = date => phone.tree.emit(node, 'topChange', {timestamp: date.getTime(), utcOffset: 0})
  },
  removed(phone) {
    phone.pickDate = undefined
  },
}

/** Applies the safe area insets. */
function applyInsets(phone: Phone, node: ShadowNode) {
  const {insets} = phone.screen
  const edges = node.props.edges ?? {}
  const kind = node.props.mode === 'margin' ? 'margin' : 'padding'
  const sides = (['top', 'bottom', 'left', 'right'] as const).map(side => {
    const property = `${kind}${side.charAt(0).toUpperCase()}${side.slice(1)}`
    return [property, (edges[side] === 'off' ? 0 : insets[side]) + (node.props[property] ?? 0)]
  })
  phone.tree.setNativeStyle(node, Object.fromEntries(sides))
}

const behaviours: Record<string, Behaviour> = {
  RootView: plain,
  RCTView: {commands: {hotspotUpdate: () => undefined, setPressed: () => undefined}}, // Android's ripple
  RCTText: plain,
  RCTVirtualText: plain,
  RCTRawText: plain,
  RCTScrollView: scrollView,
  AndroidHorizontalScrollView: scrollView,
  RCTScrollContentView: plain,
  AndroidHorizontalScrollContentView: plain,
  RCTSinglelineTextInputView: input,
  RCTMultilineTextInputView: input,
  AndroidTextInput: input,
  RCTImageView: image,
  ViewManagerAdapter_ExpoImage: expoImage,
  ModalHostView: modal,
  RCTModalHostView: modal,
  PullToRefreshView: {commands: {setNativeRefreshing: () => undefined}},
  AndroidSwipeRefreshLayout: {commands: {setNativeRefreshing: () => undefined}},
  // On Android the slider has an intrinsic height.
  RNCSlider: {mounted: (phone, node) => phone.os === 'android' && node.props.height === undefined && phone.tree.setNativeStyle(node, {minHeight: 20})},
  RCTSwitch: toggle,
  AndroidSwitch: toggle,
  ActivityIndicatorView: plain,
  AndroidProgressBar: plain,
  RNGoogleCastButton: castButton,
  RNDateTimePicker: dateWheel,
  ViewManagerAdapter_ExpoVideo_VideoAirPlayButtonView: plain,
  RNCViewPager: pager,
  ViewManagerAdapter_ExpoBlur_ExpoBlurView: plain,
  ViewManagerAdapter_ExpoBlur: plain,
  ViewManagerAdapter_ExpoVideo_SurfaceVideoView: plain,
  ViewManagerAdapter_ExpoVideo_VideoView: plain,
  RNSScreenStack: stack,
  RNSScreenContainer: plain,
  RNSScreenNavigationContainer: plain,
  RNSScreen: {
    updated: (phone, node, last) => node.props.activityState === 0 && last.props.activityState !== 0 && endScrolls(phone, node),
  },
  RNSScreenContentWrapper: plain,
  // From iOS 26 on it insets a screen below its native header.
  RNSSafeAreaView: plain,
  RNSScreenStackHeaderConfig: {
    mounted(phone, node) {
      phone.tree.setNativeStyle(node, {position: 'absolute'})
      if (!node.props.hidden) phone.fault('A native header has no stand-in: add it to e2e/support/phone/views.ts.')
    },
  },
  RNCSafeAreaProvider: {
    placed(phone, node) {
      const {x, y, width, height} = phone.tree.boxOf(node.family)
      phone.tree.emit(node, 'topInsetsChange', {insets: phone.screen.insets, frame: {x, y, width, height}})
    },
  },
  // The insets change when the phone is rotated.
  RNCSafeAreaView: {mounted: applyInsets, placed: applyInsets},
}

/** Connects the views of an application to their native behaviour. */
export function viewsOf(phone: Phone): void {
  const unknown = new Set<string>()
  const behaviourOf = ({view}: ShadowNode): Behaviour => {
    const behaviour = behaviours[view] ?? (view.startsWith('RNSVG') ? plain : undefined)
    if (behaviour) return behaviour
    if (!unknown.has(view)) phone.fault(`The native view "${view}" has no stand-in: add it to e2e/support/phone/views.ts.`)
    unknown.add(view)
    return plain
  }
  phone.tree.onMounted = node => behaviourOf(node).mounted?.(phone, node)
  phone.tree.onPlaced = node => behaviourOf(node).placed?.(phone, node)
  phone.tree.onUpdated = (node, last) => behaviourOf(node).updated?.(phone, node, last)
  phone.tree.onRemoved = node => behaviourOf(node).removed?.(phone, node)
  phone.tree.onChildren = node => behaviourOf(node).children?.(phone, node)
  phone.tree.onPressed = node => behaviourOf(node).pressed?.(phone, node)
  phone.tree.onCommand = (node, name, args) => {
    const command = behaviourOf(node).commands?.[name]
    if (command) command(phone, node, ...args)
    else phone.fault(`The stand-in of the native view "${node.view}" lacks the command "${name}".`)
  }
}
