import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import type {Props} from '../tree'

type Node = {config: Loose; value: number; offset: number; views: Set<number>}
type Running = {id: number; node: Node; step(elapsed: number): number | null; from: number; done?: (result: object) => void}

const FRAME = 1000 / 60

/** Runs the animations of `Animated` that use the native driver. */
class NativeAnimations {
  private readonly nodes = new Map<number, Node>()
  private readonly running = new Map<number, Running>()
  private readonly listened = new Set<number>()
  private readonly events: {view: number; name: string; path: string[]; node: number}[] = []
  private isTicking = false

  constructor(private readonly phone: Phone) {
    const {tree} = phone
    const previous = tree.onEvent
    tree.onEvent = (family, name, payload) => {
      previous?.(family, name, payload)
      for (const event of this.events) {
        if (event.view !== family.tag || event.name !== name.replace(/^top/, 'on')) continue
        let value: Loose = {nativeEvent: payload}
        for (const step of event.path[0] === 'nativeEvent' ? event.path : ['nativeEvent', ...event.path]) value = value?.[step]
        if (typeof value === 'number') this.set(event.node, value)
      }
    }
  }

  private node(tag: number): Node {
    const node = this.nodes.get(tag)
    if (!node) throw new Error(`There is no animated node ${tag}.`)
    return node
  }

  private valueOf(tag: number): Loose {
    const node = this.node(tag)
    const {config} = node
    const inputs = (): number[] => [config.input].flat().map((input: number) => this.valueOf(input))
    const combine = (by: (a: number, b: number) => number) => inputs().reduce(by)
    switch (config.type) {
      case 'value':
        return node.value + node.offset
      case 'addition':
        return combine((a, b) => a + b)
      case 'subtraction':
        return combine((a, b) => a - b)
      case 'multiplication':
        return combine((a, b) => a * b)
      case 'division':
        return combine((a, b) => a / b)
      case 'modulus':
        return (((inputs()[0] ?? 0) % config.modulus) + config.modulus) % config.modulus
      case 'interpolation':
        return interpolate(this.valueOf(config.parent), config)
      case 'style':
        return Object.fromEntries(Object.entries(config.style).map(([name, at]) => [name, this.valueOf(at as number)]))
      case 'transform':
        return config.transforms.map((step: Loose) => ({[step.property]: step.type === 'static' ? step.value : this.valueOf(step.nodeTag)}))
      case 'props': {
        const {style, ...props} = Object.fromEntries(Object.entries(config.props).map(([name, at]) => [name, this.valueOf(at as number)]))
        return {...(style as Props), ...props}
      }
      default:
        this.phone.fault(`The animated node "${config.type}" has no stand-in: add it to e2e/support/phone/modules/animated.ts.`)
        return 0
    }
  }

  /** Applies the current values to all animated views. */
  private updateViews(): void {
    for (const [tag, node] of this.nodes) {
      if (node.config.type !== 'props' || node.views.size === 0) continue
      const props = this.valueOf(tag) as Props
      const text = JSON.stringify(props)
      for (const view of node.views) {
        const family = this.phone.tree.family(view)
        if (!family || family.state.appliedProps === text) continue
        family.state.appliedProps = text
        this.phone.tree.setDirectly(family, 'animated', props)
      }
    }
    for (const tag of this.listened) this.phone.emit('onAnimatedValueUpdate', {tag, value: this.node(tag).value, offset: this.node(tag).offset})
  }

  private set(tag: number, value: number): void {
    this.node(tag).value = value
    this.updateViews()
  }

  private tick = (): void => {
    const now = performance.now()
    for (const animation of [...this.running.values()]) {
      const value = animation.step(now - animation.from)
      if (value === null) this.end(animation, true)
      else animation.node.value = value
    }
    this.updateViews()
    this.isTicking = this.running.size > 0
    if (this.isTicking) this.phone.engine.later(this.tick, FRAME)
  }

  private end({id, node, done}: Running, finished: boolean): void {
    this.running.delete(id)
    this.phone.engine.later(() => done?.(this.phone.engine.own({animationId: id, finished, value: node.value, offset: node.offset})))
  }

  private start(id: number, tag: number, config: Loose, done?: (result: object) => void): void {
    const node = this.node(tag)
    for (const other of [...this.running.values()]) if (other.node === node) this.end(other, false)
    this.running.set(id, {id, node, from: performance.now(), done, step: stepFunction(config, node)})
    if (this.isTicking) return
    this.isTicking = true
    this.phone.engine.later(this.tick, FRAME)
  }

  methods(): Loose {
    const nothing = () => undefined
    return {
      addListener: nothing,
      removeListeners: nothing,
      removeListener: nothing,
      startOperationBatch: nothing,
      finishOperationBatch: nothing,
      queueAndExecuteBatchedOperations: undefined, // the script then sends single operations
      connectAnimatedNodeToShadowNodeFamily: undefined,
      createAnimatedNode: (tag: number, config: Loose) =>
        this.nodes.set(tag, {config: {...config}, value: config.value ?? 0, offset: config.offset ?? 0, views: new Set()}),
      updateAnimatedNodeConfig: (tag: number, config: Loose) => Object.assign(this.node(tag).config, config),
      getValue: (tag: number, callback: (value: number) => void) => callback(this.valueOf(tag)),
      startListeningToAnimatedNodeValue: (tag: number) => this.listened.add(tag),
      stopListeningToAnimatedNodeValue: (tag: number) => this.listened.delete(tag),
      connectAnimatedNodes: (parent: number, child: number) => {
        this.node(child).config.parent = parent
      },
      disconnectAnimatedNodes: nothing,
      startAnimatingNode: (id: number, tag: number, config: Loose, done?: (result: object) => void) => this.start(id, tag, config, done),
      stopAnimation: (id: number) => {
        const animation = this.running.get(id)
        if (animation) this.end(animation, false)
      },
      setAnimatedNodeValue: (tag: number, value: number) => this.set(tag, value),
      setAnimatedNodeOffset: (tag: number, offset: number) => {
        this.node(tag).offset = offset
        this.updateViews()
      },
      flattenAnimatedNodeOffset: (tag: number) => {
        const node = this.node(tag)
        node.value += node.offset
        node.offset = 0
      },
      extractAnimatedNodeOffset: (tag: number) => {
        const node = this.node(tag)
        node.offset += node.value
        node.value = 0
      },
      connectAnimatedNodeToView: (tag: number, view: number) => {
        this.node(tag).views.add(view)
        this.phone.engine.later(() => this.nodes.has(tag) && this.updateViews())
      },
      disconnectAnimatedNodeFromView: (tag: number, view: number) => this.nodes.get(tag)?.views.delete(view),
      restoreDefaultValues: (tag: number) => {
        for (const view of this.nodes.get(tag)?.views ?? []) this.phone.tree.clearAnimated(view)
      },
      dropAnimatedNode: (tag: number) => {
        this.nodes.delete(tag)
        this.listened.delete(tag)
      },
      addAnimatedEventToView: (view: number, name: string, {nativeEventPath, animatedValueTag}: Loose) =>
        this.events.push({view, name, path: [...nativeEventPath], node: animatedValueTag}),
      removeAnimatedEventFromView: (view: number, name: string, node: number) => {
        const at = this.events.findIndex(event => event.view === view && event.name === name && event.node === node)
        if (at >= 0) this.events.splice(at, 1)
      },
    }
  }
}

/** Returns a function from the elapsed milliseconds to the animated value. It returns null at the end. */
function stepFunction(config: Loose, node: Node): (elapsed: number) => number | null {
  const from = node.value
  if (config.type === 'frames') {
    const {frames, toValue, iterations = 1} = config
    return elapsed => {
      const at = elapsed / FRAME
      const rounds = Math.floor(at / frames.length)
      if (iterations >= 0 && rounds >= iterations) {
        node.value = from + frames.at(-1) * (toValue - from)
        return null
      }
      return from + frames[Math.floor(at % frames.length)] * (toValue - from)
    }
  }
  if (config.type === 'spring') {
    const {stiffness, damping, mass, toValue, initialVelocity, restDisplacementThreshold, restSpeedThreshold, overshootClamping} = config
    const distance = toValue - from
    const frequency = Math.sqrt(stiffness / mass)
    const ratio = damping / (2 * Math.sqrt(stiffness * mass))
    const positionAt = (seconds: number) => {
      // React Native computes every stronger damping as the critical one.
      if (ratio >= 1) return toValue - Math.exp(-frequency * seconds) * (distance + (frequency * distance - initialVelocity) * seconds)
      const swing = frequency * Math.sqrt(1 - ratio ** 2)
      const push = (ratio * frequency * distance - initialVelocity) / swing
      return toValue - Math.exp(-ratio * frequency * seconds) * (push * Math.sin(swing * seconds) + distance * Math.cos(swing * seconds))
    }
    return elapsed => {
      const value = positionAt(elapsed / 1000)
      const speed = (positionAt(elapsed / 1000 + 0.001) - value) * 1000
      const isOver = overshootClamping && (from < toValue ? value > toValue : value < toValue)
      if (!isOver && (Math.abs(speed) > restSpeedThreshold || Math.abs(value - toValue) > restDisplacementThreshold)) return value
      node.value = toValue
      return null
    }
  }
  const {velocity, deceleration} = config // a decay animation
  let last = from
  return elapsed => {
    const value = from + (velocity / (1 - deceleration)) * (1 - Math.exp(-(1 - deceleration) * elapsed))
    if (Math.abs(value - last) < 0.1 && elapsed > FRAME) return null
    last = value
    return value
  }
}

function interpolate(value: number, {inputRange, outputRange, extrapolateLeft, extrapolateRight, outputType}: Loose): Loose {
  const last = inputRange.length - 1
  let at = 1
  while (at < last && value > inputRange[at]) at++
  const [start, end, low, high] = [inputRange[at - 1], inputRange[at], outputRange[at - 1], outputRange[at]]
  let share = end === start ? (value <= start ? 0 : 1) : (value - start) / (end - start)
  if (share < 0 && extrapolateLeft !== 'extend') share = 0
  if (share > 1 && extrapolateRight !== 'extend') share = 1
  if (outputType !== 'color') return typeof low === 'number' ? low + (high - low) * share : share < 0.5 ? low : high
  let color = 0
  for (const shift of [24, 16, 8, 0]) {
    const [from, to] = [(low >>> shift) & 255, (high >>> shift) & 255]
    color += Math.round(from + (to - from) * Math.min(1, Math.max(0, share))) * 2 ** shift
  }
  return color
}

const create = (phone: Phone) => new NativeAnimations(phone).methods()
export const animated: StandIns = {NativeAnimatedModule: create, NativeAnimatedTurboModule: create}
