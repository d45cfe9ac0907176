import {readFileSync} from 'node:fs'
import {createRequire} from 'node:module'
import {createContext, runInContext} from 'node:vm'
import type {Loose} from '../engine'
import {limitToHermes} from '../hermes'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import type {Family, ShadowNode} from '../tree'

const find = createRequire(import.meta.url).resolve
const RN = 1
const UI = 2

/** A JavaScript engine: React Native's own or the UI runtime for animations. */
type Runtime = {kind: number; global: Loose}
/** A value serialized for other engines. `open` creates a copy in the target engine. */
type Parcel = {open(to: Runtime): Loose; parts?: Parcel[]; value?: Parcel}

const parcels = new WeakMap<object, Parcel>()

const parcelOf = (reference: Loose): Parcel => {
  if (reference === undefined) return {open: () => undefined}
  const parcel = parcels.get(reference)
  if (!parcel) throw new Error('Something was to be carried to the other engine that had not been packed.')
  return parcel
}

function refer(runtime: Runtime, parcel: Parcel): Loose {
  const reference = runtime.global.eval('({__serializableRef: true})')
  parcels.set(reference, parcel)
  return reference
}

const flags = (kit: string): Record<string, boolean> => JSON.parse(readFileSync(find(`${kit}/src/featureFlags/staticFlags.json`), 'utf8'))

/** The UI runtime of Reanimated, which runs animations and gestures in a second engine. */
class Animations {
  readonly rn: Runtime
  readonly ui: Runtime = {kind: UI, global: runInContext('globalThis', createContext({}))}
  private readonly handlers = new Map<number, {name: string; tag: number; run: Parcel}>()
  private readonly microtasks: (() => void)[] = []
  private last = 0

  constructor(private readonly phone: Phone) {
    const {engine, tree} = phone
    this.rn = {kind: RN, global: engine.global}
    limitToHermes(this.ui.global)
    Object.assign(this.ui.global, {
      global: this.ui.global,
      _WORKLET: true,
      __RUNTIME_KIND: UI,
      __RUNTIME_NAME: 'UI',
      __DEV__: false,
      __workletsModuleProxy: this.workletsModule(this.ui),
      performance: {now: () => performance.now()},
      HermesInternal: {enqueueJob: (run: () => void) => this.microtasks.push(run)},
      __drainMicrotasks: () => this.runMicrotasks(),
      _log: (text: unknown) => engine.log.push({level: 'info', text: String(text)}),
      _toString: String,
      __nativeRequestAnimationFrame: (run: (now: number) => void) => engine.later(() => run(performance.now()), 16),
      _getAnimationTimestamp: () => performance.now(),
      _updateProps: (all: {shadowNodeWrapper: ShadowNode; updates: object}[]) => {
        for (const {shadowNodeWrapper, updates} of all) tree.setDirectly(shadowNodeWrapper.family, 'reanimated', {...updates})
      },
      _maybeFlushUIUpdatesQueue: () => undefined,
      _dispatchCommand: (node: ShadowNode, name: string, args: Loose[]) => tree.onCommand?.(node, name, args),
      _measure: ({family}: ShadowNode) => {
        const {x, y, width, height} = tree.boxOf(family)
        return {x: family.frame.x, y: family.frame.y, width, height, pageX: x, pageY: y}
      },
      _obtainProp: ({family}: ShadowNode, name: string) => String(family.reanimated[name] ?? family.shown?.props[name]),
      _setGestureState: () => undefined,
      _notifyAboutProgress: () => undefined,
      _notifyAboutEnd: () => undefined,
      ...this.packers(),
    })
    const previous = tree.onEvent
    tree.onEvent = (family, name, payload) => {
      previous?.(family, name, payload)
      this.handleEvent(family, name, payload)
    }
  }

  private runMicrotasks(): void {
    for (let run = this.microtasks.shift(); run; run = this.microtasks.shift()) run()
  }

  private packers() {
    const pack = this.workletsModule(this.ui)
    return Object.fromEntries(
      ['HostObject', 'String', 'Number', 'Boolean', 'BigInt', 'Undefined', 'Null', 'Array', 'Object', 'Worklet'].map(kind => [
        `_createSerializable${kind}`,
        pack[`createSerializable${kind}`],
      ]),
    )
  }

  /** The native worklets module, which serializes values of one engine for the other. */
  workletsModule(from: Runtime): Loose {
    const plain = (value: Loose) => refer(from, {open: () => value})
    const toReference = (parcel: Parcel, isMemoized?: boolean) => refer(from, isMemoized ? memoize(parcel, from) : parcel)
    const object = (value: Loose): Parcel => {
      const parts = Object.keys(value).map(key => [key, parcelOf(value[key])] as const)
      return {
        open: to => {
          const copy = to.global.eval('({})')
          for (const [key, part] of parts) copy[key] = part.open(to)
          return copy
        },
      }
    }
    const call = (kind: string, ...args: Parcel[]): Parcel => ({open: to => new to.global[kind](...args.map(arg => arg.open(to)))})
    const array = (values: Loose[]): Parcel => {
      const parts = Array.from(values, parcelOf)
      return {parts, open: to => to.global.Array.from(parts, (part: Parcel) => part.open(to))}
    }
    const {ui, rn, phone} = this
    /** A synchronizable of a fixed type takes numbers and booleans as they are. */
    const contentOf = (value: Loose): Parcel => (typeof value === 'object' ? parcelOf(value) : {open: () => value})
    const setSynchronizable = (reference: Loose, value: Loose) => {
      parcelOf(reference).value = contentOf(value)
    }
    return {
      loadUnpackersWithCode: (...texts: string[]) => {
        // Each function comes with its location and source map, which are empty in a production build.
        for (let at = 0; at < texts.length; at += 3) ui.global.eval(texts[at])()
      },
      createSerializableString: plain,
      createSerializableNumber: plain,
      createSerializableBoolean: plain,
      createSerializableBigInt: plain,
      createSerializableUndefined: () => plain(undefined),
      createSerializableNull: () => plain(null),
      createSerializableHostObject: plain,
      createSerializableTurboModuleLike: (_properties: Loose, module: Loose) => plain(module),
      createSerializableObject: (value: Loose, isMemoized: boolean) => toReference(object(value), isMemoized),
      createSerializableArray: (value: Loose[], isMemoized: boolean) => toReference(array(value), isMemoized),
      createSerializableMap: (keys: Loose[], values: Loose[]) => {
        const pairs = Array.from(keys, (key, at) => [parcelOf(key), parcelOf(values[at])] as const)
        return toReference({open: to => new to.global.Map(pairs.map(pair => pair.map(part => part.open(to))))})
      },
      createSerializableSet: (values: Loose[]) => toReference(call('Set', array(values))),
      createSerializableRegExp: (source: string, marks: string) => toReference({open: to => new to.global.RegExp(source, marks)}),
      createSerializableError: (name: string, message: string, stack?: string) =>
        toReference({open: to => Object.assign(new to.global.Error(message), {name, stack})}),
      createSerializableWorklet: (value: Loose, isMemoized: boolean) => {
        const parcel = object(value)
        return toReference({open: to => to.global.__valueUnpacker(parcel.open(to), 'Worklet')}, isMemoized)
      },
      createSerializableNonWorkletFunction: (run: Loose, name?: string) => {
        const parcel: Parcel = {
          open: to => {
            if (to === from) return run
            const remote = to.global.__remoteFunctionUnpacker(name)
            parcels.set(remote, parcel)
            return remote
          },
        }
        return refer(from, parcel)
      },
      createSynchronizable: (value: Loose, isFixed: boolean) => {
        const parcel: Parcel = {value: contentOf(value), open: to => to.global.__synchronizableUnpacker(refer(to, parcel), isFixed)}
        return refer(from, parcel)
      },
      synchronizableGetDirty: (reference: Loose) => parcelOf(reference).value?.open(from),
      synchronizableGetBlocking: (reference: Loose) => parcelOf(reference).value?.open(from),
      synchronizableSetBlocking: setSynchronizable,
      synchronizableSetDirty: setSynchronizable,
      synchronizableLock: () => undefined,
      synchronizableUnlock: () => undefined,
      createShareable: (_host: number, initial: Loose, _now: boolean, decorateHost: Loose, decorateGuest: Loose) => {
        const [value, host, guest] = [initial, decorateHost, decorateGuest].map(parcelOf) as [Parcel, Parcel, Parcel]
        let hosted: Loose
        const parcel: Parcel = {
          open: to => {
            if (to !== ui) return to.global.__shareableGuestUnpacker(UI, refer(to, parcel), guest.open(to))
            hosted ??= ui.global.__shareableHostUnpacker(value.open(ui), host.open(ui))
            return hosted
          },
        }
        return refer(from, parcel)
      },
      scheduleOnUI: (worklets: Loose, args: Loose) => {
        const [{parts = []}, {parts: argsOfEach = []}] = [parcelOf(worklets), parcelOf(args)]
        phone.engine.later(() => {
          parts.forEach((part, at) => {
            part.open(ui)(...(argsOfEach[at]?.parts ?? []).map(arg => arg.open(ui)))
          })
          this.runMicrotasks()
        })
      },
      runOnUISync: (worklet: Loose) => parcelOf(parcelOf(worklet).open(ui)()).open(from),
      runOnRuntimeSyncWithId: (_id: number, worklet: Loose) => parcelOf(parcelOf(worklet).open(ui)()).open(from),
      scheduleOnRuntimeWithId: (_id: number, worklet: Loose) => phone.engine.later(() => parcelOf(worklet).open(ui)()),
      scheduleOnRN: (run: Loose, args: Loose) => {
        const values = args === undefined ? [] : (parcelOf(args).parts ?? [])
        phone.engine.later(() => parcelOf(run).open(rn)(...values.map(value => value.open(rn))))
      },
      handlePromise: (settle: Loose, value: Loose) => {
        const [parcel, result] = [parcels.get(settle), parcelOf(value)]
        if (parcel) phone.engine.later(() => parcel.open(rn)(result.open(rn)))
        else settle(result.open(from))
      },
      reportFatalErrorOnJS: (message: string, stack: string) => phone.fault(`${message}\n${stack}`),
      getStaticFeatureFlag: (name: string) => flags('react-native-worklets')[name] ?? false,
      setDynamicFeatureFlag: () => undefined,
      getUIRuntimeHolder: () => ({}),
      getUISchedulerHolder: () => ({}),
    }
  }

  /** The native module of Reanimated. */
  reanimatedModule(): Loose {
    return {
      registerEventHandler: (worklet: Loose, name: string, tag: number) => {
        this.handlers.set(++this.last, {name, tag, run: parcelOf(worklet)})
        return this.last
      },
      unregisterEventHandler: (id: number) => this.handlers.delete(id),
      getStaticFeatureFlag: (name: string) => flags('react-native-reanimated')[name] ?? false,
      setDynamicFeatureFlag: () => undefined,
      getSettledUpdates: () => this.phone.engine.own([]),
      getViewProp: () => this.phone.fault('getViewProp has no stand-in: add it to e2e/support/phone/modules/worklets.ts.'),
      registerSensor: () => -1,
      unregisterSensor: () => undefined,
      subscribeForKeyboardEvents: () => -1,
      unsubscribeFromKeyboardEvents: () => undefined,
      configureLayoutAnimationBatch: () => undefined,
      setShouldAnimateExitingForTag: () => undefined,
      setViewStyle: () => undefined,
      markNodeAsRemovable: () => undefined,
      unmarkNodeAsRemovable: () => undefined,
      registerCSSKeyframes: () => undefined,
      unregisterCSSKeyframes: () => undefined,
      applyCSSAnimations: () => undefined,
      unregisterCSSAnimations: () => undefined,
      runCSSTransition: () => undefined,
      unregisterCSSTransition: () => undefined,
      setCSSEventHandler: () => undefined,
      registerPseudoStyles: () => undefined,
      unregisterPseudoStyles: () => undefined,
    }
  }

  private handleEvent({tag}: Family, name: string, payload: object): void {
    const eventName = name.replace(/^top/, 'on')
    for (const handler of this.handlers.values()) {
      if (handler.tag !== tag || handler.name !== eventName) continue
      const event = this.ui.global.eval(`(${JSON.stringify({...payload, eventName})})`)
      this.phone.engine.enter(() => handler.run.open(this.ui)(performance.now(), event))
    }
  }
}

/** Memoizes the copy, so that the other engine always gets the same object. */
function memoize(parcel: Parcel, from: Runtime): Parcel {
  let opened: {to: Runtime; value: Loose} | undefined
  return {
    ...parcel,
    open: to => {
      if (to === from) return parcel.open(to)
      if (opened?.to !== to) opened = {to, value: parcel.open(to)}
      return opened.value
    },
  }
}

const running = new WeakMap<object, Animations>()
const animationsOf = (phone: Phone): Animations => {
  const cached = running.get(phone.engine)
  if (cached) return cached
  const created = new Animations(phone)
  running.set(phone.engine, created)
  return created
}

export const worklets: StandIns = {
  WorkletsModule: phone => ({
    installTurboModule: () => {
      phone.engine.global.__workletsModuleProxy = animationsOf(phone).workletsModule(animationsOf(phone).rn)
      return true
    },
    start: () => true,
    toggleSlowAnimationsOnUIRuntime: () => false,
  }),
  ReanimatedModule: phone => ({
    installTurboModule: () => {
      phone.engine.global._REANIMATED_IS_REDUCED_MOTION = false
      phone.engine.global.__reanimatedModuleProxy = animationsOf(phone).reanimatedModule()
      return true
    },
  }),
}
