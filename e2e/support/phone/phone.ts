import {mkdtempSync, readdirSync, readFileSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {fileURLToPath, pathToFileURL} from 'node:url'
import {Script} from 'node:vm'
import type {WebSocket} from 'ws'
import {assetsOf} from './assets'
import {Engine, type Loose} from './engine'
import {Fonts} from './font'
import {Keyboard} from './keyboard'
import type {Button} from './modules/nativePlayer'
import {networkState, request} from './modules/network'
import {followAppState, lockScreen} from './modules/player'
import {sizes} from './modules/toolkit'
import {type Picture, pictureOf} from './pictureFile'
import {absent, standIns} from './standIns'
import {type Insets, type Screen, Tree} from './tree'
import {OLDER_VIEWS, viewConfigOf} from './viewConfig'
import {swipeBack, viewsOf} from './views'
import {Windows} from './windows'

export type System = 'ios' | 'android'
type Dialog = {title?: string; message?: string; buttons: {text: string; press(): void}[]}

const built = fileURLToPath(new URL('../../../.build/phones/', import.meta.url))

type Bundle = {script: Script; assets: Map<string, string>}
const bundles = new Map<System, Bundle>()
/** The production bundle, as plain JavaScript. */
function bundleOf(os: System): Bundle {
  const cached = bundles.get(os)
  if (cached) return cached
  const folder = join(built, '_expo/static/js', os)
  const file = readdirSync(folder).find(name => name.endsWith('.js'))
  if (!file) throw new Error(`There is no bundle in ${folder}: "npm test" builds it.`)
  const text = readFileSync(join(folder, file), 'utf8')
  const bundle = {script: new Script(text, {filename: `${os}.js`}), assets: assetsOf(text, join(built, 'assets'))}
  bundles.set(os, bundle)
  return bundle
}

/** A simulated phone: its settings, its persistent data, and the running application. */
export class Phone {
  engine!: Engine
  tree!: Tree
  readonly disk = mkdtempSync(join(tmpdir(), 'phone-'))
  readonly records = new Map<string, string>()
  /** How much the application has written to `records` so far. */
  writtenBytes = 0
  readonly secrets = new Map<string, string>()
  /** Names of records and secrets whose next read fails, as happens now and then. */
  readonly failingReads = new Set<string>()
  isDiskFull = false
  isOnline = true
  isDestroyed = false
  appState: 'active' | 'inactive' | 'background' = 'active'
  /** Whether the user grants permissions when the system prompts for them. */
  allows = true
  readonly permissions = {notifications: 'undetermined'}
  /** The URL that created Android's activity, or that launched the application on iOS. */
  initialUrl: string | null = null
  /** The last URL from the system. The linking module keeps it until the application clears it. */
  lastUrl: string | null = null
  private isInRecentApps = false
  private rootTag = 1
  /** What the application has opened or shared: web pages, settings, messages. */
  readonly opened: string[] = []
  /** Crashes, and uses of native modules and views that have no stand-in. */
  readonly faults: string[] = []

  // State of the running application:
  readonly fonts = new Fonts()
  readonly blobs = new Map<string, Buffer>()
  /** Aborted when the phone loses its network. */
  network = new AbortController()
  /** Aborted when the system suspends or ends the application. */
  connections = new AbortController()
  readonly sockets = new Set<WebSocket>()
  readonly players = new Set<Loose>()
  readonly announced: string[] = []
  readonly pictures = new Map<string, Promise<Picture>>()
  /** What React Native's `StatusBar` asks for. */
  statusBar = {isLight: false, isHidden: false}
  keyboard!: Keyboard
  windows!: Windows
  dialogs: Dialog[] = []
  /** Picks a date in the system's date picker, while that is open. */
  pickDate?: (date: Date) => void
  private orientation: 'upright' | 'sideways' = 'upright'
  private uprightInsets?: Insets
  /** Sends an event of the accelerometer, once the application has loaded that module. */
  emitGravity?: (gravity: {x: number; y: number; z: number}) => void
  private callable = new Map<string, () => Loose>()

  constructor(
    readonly os: System,
    readonly screen: Screen,
    private readonly backEndPort: number,
  ) {}

  /** Launches the application from the list of recent ones, or with a URL. */
  start(url: string | null = null): void {
    // The activity that Android recreates has its old URL again, which our MainActivity removes (see app.config.js). A new one comes separately.
    this.initialUrl = this.os === 'android' && this.isInRecentApps ? null : url
    this.lastUrl = url
    this.isInRecentApps = true
    const engine = new Engine(failure => this.fault(failure))
    this.engine = engine
    this.callable = new Map()
    // The script runs before the application is in front.
    this.appState = this.os === 'ios' ? 'inactive' : 'background'
    engine.later(() => this.turnTo('active'), 20)
    engine.sleep(this.os === 'android')
    this.tree = new Tree(engine, this.fonts, this.screen)
    this.keyboard = new Keyboard(this)
    this.windows = new Windows(this)
    viewsOf(this)
    const modules = new Map<string, Loose>()
    const find = (name: string) => {
      if (!modules.has(name)) modules.set(name, this.module(name))
      return modules.get(name)
    }
    const all = new Proxy({}, {get: (_, name) => (typeof name === 'string' ? find(name) : undefined)})
    Object.assign(engine.global, {
      nativeFabricUIManager: this.tree.binding(),
      __turboModuleProxy: find,
      nativeModuleProxy: all,
      RN$registerCallableModule: (name: string, make: () => Loose) => this.callable.set(name, make),
      RN$LegacyInterop_UIManager_getConstants: () => engine.own(OLDER_VIEWS),
      RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
      RN$LegacyInterop_UIManager_getDefaultEventTypes: () => engine.own([]),
      expo: {
        ...engine.classes,
        modules: all,
        uuidv4: engine.uuid,
        getViewConfig: (module: string, view?: string) => viewConfigOf(engine, module, view),
      },
    })
    engine.enter(() => engine.run(bundleOf(this.os).script))
    this.openScreens()
  }

  private openScreens(): void {
    const {engine} = this
    this.rootTag += 10
    engine.enter(() => engine.global.RN$AppRegistry.runApplication('brimola', engine.own({rootTag: this.rootTag, initialProps: {}, fabric: true}), 0))
  }

  /** Destroys the activity while the process lives on, as Android may do, and opens it again. A URL arrives before the new screens are there. */
  async reopenScreens(url?: string): Promise<void> {
    this.turnTo('background')
    this.engine.enter(() => this.engine.global.RN$stopSurface(this.rootTag))
    await new Promise(unmounted => setTimeout(unmounted, 50))
    if (url) this.openUrl(url)
    this.openScreens()
    this.turnTo('active')
  }

  /** The user changes the text size or the display size in the system's settings. Android recreates the screens for it, in the same process, and reports the sizes after that. */
  async changeSizes(screen: Partial<Screen>): Promise<void> {
    this.turnTo('background')
    Object.assign(this.screen, screen)
    if (this.os === 'android') await this.reopenScreens()
    else this.turnTo('active')
    this.tree.relayout()
    this.emit('didUpdateDimensions', sizes(this))
  }

  /** The user presses a link to the application, which is running. */
  openUrl(url: string): void {
    this.lastUrl = url
    this.emit('url', {url})
  }

  /** Kills the process without any events, as the system does when it needs memory. */
  kill(): void {
    this.engine.stop()
    this.endConnections()
    for (const socket of this.sockets) socket.terminate()
    for (const of of [this.sockets, this.players, this.blobs]) of.clear()
    this.dialogs = []
    this.statusBar = {isLight: false, isHidden: false}
    this.pickDate = undefined
  }

  /** The user removes the application from the list of recent ones, which ends it. */
  removeFromRecentApps(): void {
    this.kill()
    this.isInRecentApps = false
  }

  destroy(): void {
    this.isDestroyed = true
    this.kill()
    rmSync(this.disk, {recursive: true, force: true})
  }

  fault(failure: unknown): void {
    this.faults.push(failure instanceof Object && 'stack' in failure ? String(failure.stack) : String(failure))
  }

  /** Throws the faults since the last check. */
  check(): void {
    const faults = this.faults.splice(0)
    if (faults.length > 0) throw new Error(faults.join('\n'))
  }

  /** The back button on Android. On iOS a swipe from the edge, which closes the top screen. */
  back(): void {
    const window = this.windows.open.at(-1)
    if (this.os === 'ios') swipeBack(this)
    else if (this.keyboard.height > 0) this.keyboard.hide()
    else if (window) this.tree.emit(window, 'topRequestClose')
    else this.emit('hardwareBackPress')
  }

  /** Moves the application to the background or to the foreground. */
  turnTo(state: 'active' | 'background'): void {
    if (this.os === 'ios' && state === 'background') this.report('inactive')
    this.report(state)
  }

  /** A prompt or a log-in of the system opens in front of the application, or closes. */
  cover(isCovered: boolean): void {
    this.report(isCovered ? (this.os === 'ios' ? 'inactive' : 'background') : 'active')
  }

  /** Puts the phone into the pocket. Both systems soon suspend an application that doesn't play, and its connections break. */
  async suspend(): Promise<void> {
    const pause = (ms: number) => new Promise(later => setTimeout(later, ms))
    if (this.os === 'ios') this.report('inactive')
    await pause(300) // the animation
    this.turnTo('background')
    await pause(1000)
    this.stopRunning()
    this.endConnections()
  }

  private endConnections(): void {
    this.connections.abort(new Error('The network connection was lost.'))
    this.connections = new AbortController()
  }

  stopRunning(): void {
    this.engine.sleep(true)
    this.engine.suspend(true)
  }

  /** iOS wakes an application in the background when its downloads are over. */
  wake(): void {
    this.engine.suspend(false)
    this.engine.sleep(false)
  }

  private report(state: Phone['appState']): void {
    if (state === this.appState) return
    if (state === 'active' && this.engine.isSuspended) this.wake()
    this.appState = state
    followAppState(this)
    if (this.os === 'android') this.engine.sleep(state === 'background')
    this.emit('appStateDidChange', {app_state: state})
  }

  /** Rotates the phone. This only sends sensor events; the application decides whether to rotate the screen. */
  hold(position: 'upright' | 'sideways'): void {
    if (position === this.orientation) return
    const sign = this.os === 'ios' ? -1 : 1
    // The sensor reports continuously, so first the old position, then the new one.
    for (const now of [this.orientation, position]) this.emitGravity?.(now === 'upright' ? {x: 0, y: sign, z: 0} : {x: sign, y: 0, z: 0})
    this.orientation = position
  }

  /** Rotates the screen, as the system does when the application locks an orientation. */
  turnScreen(to: 'upright' | 'sideways'): void {
    const {screen} = this
    if (screen.width > screen.height === (to === 'sideways')) return
    Object.assign(screen, {width: screen.height, height: screen.width})
    this.uprightInsets ??= screen.insets
    screen.insets = to === 'upright' ? this.uprightInsets : sidewaysInsets(this.os, this.uprightInsets)
    this.emit('didUpdateDimensions', sizes(this))
    this.tree.relayout()
  }

  /** Presses a button on the lock screen, which controls the native player directly. */
  pressOnLockScreen(button: Button): void {
    lockScreen(this).press(button)
  }

  /** Goes online or offline. */
  connect(isOnline: boolean): void {
    this.isOnline = isOnline
    for (const socket of this.sockets) if (!isOnline) socket.terminate()
    if (!isOnline) this.network.abort(new Error('The network connection was lost.'))
    if (isOnline) this.network = new AbortController()
    this.emit('netInfo.networkStatusDidChange', networkState(this))
    this.emit('AmplitudeNetworkConnectivityChanged', {isConnected: isOnline})
  }

  emit(name: string, body?: Loose): void {
    this.engine.enter(() => this.callable.get('RCTDeviceEventEmitter')?.().emit(name, this.engine.own(body)))
  }

  /** Maps the application's built-in addresses to the local back end. */
  address(url: string): string {
    return url.replace(/^(\w+):\/\/(localhost|127\.0\.0\.1):4000\b/, `$1://127.0.0.1:${this.backEndPort}`)
  }

  /** The file URL of a bundled asset, by its name in the script or its hash. */
  asset(name: string): string {
    const file = bundleOf(this.os).assets.get(name)
    return file ? pathToFileURL(file).href : name
  }

  keepBlob(data: Buffer): {blobId: string; offset: number; size: number} {
    const blobId = this.engine.uuid()
    this.blobs.set(blobId, data)
    return {blobId, offset: 0, size: data.length}
  }

  async readFile(uri: string): Promise<Response> {
    return new Response(readFileSync(fileURLToPath(uri)))
  }

  /** Loads a picture from the network or from the bundle, and caches it. Rejects if there is none. */
  picture(uri: string): Promise<Picture> {
    const cached = this.pictures.get(uri)
    if (cached) return cached
    const local = this.asset(uri)
    const loading = (async () => {
      if (uri.startsWith('data:')) return pictureOf(Buffer.from(uri.slice(uri.indexOf(',') + 1), 'base64'))
      const response = local.startsWith('file:') ? await this.readFile(local) : await request(this, uri)
      if (!response.ok) throw new Error(`No picture at ${uri}: ${response.status}`)
      return pictureOf(Buffer.from(await response.arrayBuffer()))
    })()
    loading.catch(() => this.pictures.delete(uri))
    this.pictures.set(uri, loading)
    return loading
  }

  private module(name: string): Loose {
    const make = standIns[name]
    if (!make) {
      if (!absent.has(name)) this.fault(`The native module "${name}" has no stand-in: add it to e2e/support/phone/modules/.`)
      return null
    }
    const standIn = make(this)
    return new Proxy(standIn, {
      get: (target, member, self) => {
        if (typeof member === 'string' && !(member in target) && !COMMON_PROPERTIES.has(member))
          this.fault(`The stand-in of the native module "${name}" lacks "${member}".`)
        return Reflect.get(target, member, self)
      },
    })
  }
}

/** Android's bar with three buttons is at the side then, and the one for gestures below. iPhones keep both sides free of the camera. */
function sidewaysInsets(os: System, {top, bottom}: Insets): Insets {
  if (os === 'ios') return bottom > 0 ? {top: 0, bottom: 21, left: top, right: top} : {top: 0, bottom: 0, left: 0, right: 0}
  const hasButtons = bottom >= 48
  return hasButtons ? {top: 0, bottom: 0, left: 0, right: bottom} : {top: 0, bottom, left: top, right: 0}
}

/** Properties that JavaScript and its tools read from any object. */
const COMMON_PROPERTIES = new Set(['then', 'toJSON', '$$typeof', 'default', '__esModule', 'prototype', 'displayName', 'getConstants'])
