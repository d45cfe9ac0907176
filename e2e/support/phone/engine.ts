import {randomUUID} from 'node:crypto'
import {createContext, runInContext, type Script} from 'node:vm'
import {limitToHermes} from './hermes'

// Values that pass between the native side and the script are untyped.
// biome-ignore lint/suspicious/noExplicitAny: see above
export type Loose = any

type LogLine = {level: 'debug' | 'info' | 'warn' | 'error'; text: string}
const LEVELS = ['debug', 'info', 'warn', 'error'] as const

/** The base classes of native modules. Evaluated inside the script's engine, because it uses `instanceof` on them. */
const CLASSES = `
class EventEmitter {
  constructor() { Object.defineProperty(this, 'listeners', {value: new Map()}) }
  addListener(name, listener) {
    const all = this.listeners.get(name) ?? new Set()
    this.listeners.set(name, all.add(listener))
    if (all.size === 1) this.startObserving?.(name)
    return {remove: () => this.removeListener(name, listener)}
  }
  removeListener(name, listener) {
    const all = this.listeners.get(name)
    if (all?.delete(listener) && all.size === 0) this.stopObserving?.(name)
  }
  removeAllListeners(name) { this.listeners.delete(name) }
  listenerCount(name) { return this.listeners.get(name)?.size ?? 0 }
  emit(name, ...args) { for (const listener of [...(this.listeners.get(name) ?? [])]) listener(...args) }
}
class SharedObject extends EventEmitter { startObserving() {} stopObserving() {} release() {} }
class SharedRef extends SharedObject {}
class NativeModule extends EventEmitter { ViewPrototypes = {}; startObserving() {} stopObserving() {} }
;({EventEmitter, SharedObject, SharedRef, NativeModule})`

/** A JavaScript engine with the globals of React Native instead of those of Node. */
export class Engine {
  private readonly context = createContext({})
  readonly global: Loose = runInContext('globalThis', this.context)
  readonly log: LogLine[] = []
  readonly classes: Loose
  private readonly timers = new Map<number, NodeJS.Timeout>()
  private lastTimer = 0
  /** The script's timers that were due while it was asleep. */
  private readonly due = new Map<number, () => void>()
  private isAsleep = false
  isRunning = true
  /** What has happened while the system had suspended the application. */
  private missed: (() => void)[] | null = null
  private readonly copy: (text: string) => Loose

  /** `onCrash` receives uncaught errors. */
  constructor(private readonly onCrash: (failure: unknown) => void) {
    const {global} = this
    limitToHermes(global)
    this.classes = global.eval(CLASSES)
    this.copy = global.JSON.parse
    const timer =
      (repeats: boolean) =>
      (run: (...args: unknown[]) => void, ms?: number, ...args: unknown[]) => {
        const id = this.later(() => (this.isAsleep ? this.due.set(id, () => run(...args)) : run(...args)), ms, repeats)
        return id
      }
    const clear = (id: number) => this.cancel(id)
    Object.assign(global, {
      global,
      setTimeout: timer(false),
      setInterval: timer(true),
      clearTimeout: clear,
      clearInterval: clear,
      requestAnimationFrame: (run: (now: number) => void) => timer(false)(() => run(performance.now()), 16),
      cancelAnimationFrame: clear,
      nativePerformanceNow: () => performance.now(),
      nativeLoggingHook: (text: string, level: number) => this.log.push({level: LEVELS[level] ?? 'info', text}),
      HermesInternal: {hasPromise: () => true, getRuntimeProperties: () => ({})},
      RN$Bridgeless: true,
      TextEncoder,
      TextDecoder,
      btoa,
      atob,
    })
  }

  run(script: Script): void {
    script.runInContext(this.context)
  }

  /** Calls into the script from the native side. An uncaught error is a crash, as on a phone. */
  enter<T>(run: () => T): T | undefined {
    if (!this.isRunning) return undefined
    if (this.missed) {
      this.missed.push(run)
      return undefined
    }
    try {
      return run()
    } catch (failure) {
      this.onCrash(failure)
      return undefined
    }
  }

  later(run: () => void, ms = 0, repeats = false): number {
    if (!this.isRunning) return 0
    const id = ++this.lastTimer
    const due = () => {
      if (!repeats) this.timers.delete(id)
      this.enter(run)
    }
    this.timers.set(id, repeats ? setInterval(due, ms) : setTimeout(due, ms))
    return id
  }

  /** Pauses the script's timers, as Android does in the background. Events still arrive. */
  sleep(on: boolean): void {
    this.isAsleep = on
    // One of them may clear others.
    for (const [id, run] of on ? [] : this.due) {
      this.due.delete(id)
      this.enter(run)
    }
  }

  get isSuspended(): boolean {
    return this.missed !== null
  }

  /** Runs nothing of the script until it is over. The script then learns what it has missed. */
  suspend(on: boolean): void {
    const missed = this.missed ?? []
    this.missed = on ? missed : null
    if (!on) for (const run of missed) this.enter(run)
  }

  cancel(id: number): void {
    this.due.delete(id)
    clearTimeout(this.timers.get(id))
    this.timers.delete(id)
  }

  /** Copies plain data into the script's realm, so that `instanceof Array` works there. */
  own<T>(data: T): T {
    return data === undefined ? data : this.copy(JSON.stringify(data))
  }

  bytes(data: Uint8Array): Loose {
    const own = new this.global.Uint8Array(data.byteLength)
    own.set(data)
    return own
  }

  error(message: string, more: object = {}): Error {
    return Object.assign(new this.global.Error(message), more)
  }

  /** Returns a promise of the script's realm. It never settles after the application has been stopped. */
  promise<T>(work: Promise<T>): Promise<T> {
    return new this.global.Promise((resolve: (value: T) => void, reject: (failure: Error) => void) => {
      work.then(
        value =>
          this.enter(() => resolve(value !== null && typeof value === 'object' && Object.getPrototypeOf(value) === Object.prototype ? this.own(value) : value)),
        failure => this.enter(() => reject(this.error(failure.message, {code: failure.code}))),
      )
    })
  }

  readonly uuid = () => randomUUID()

  stop(): void {
    this.isRunning = false
    for (const timer of this.timers.values()) clearTimeout(timer)
    this.timers.clear()
  }
}
