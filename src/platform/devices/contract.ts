import type {CastState, MediaStatus} from '../cast/contract'
import type {Off} from '../contract'
import type {ConnectionType} from '../network/contract'
import type {Permission} from '../notifications/contract'
import type {AppState, Turned} from '../phone/contract'
import type {Mode} from '../player/contract'

/** A button (`on`: selected), a text field whose value other buttons use, or a list of lines (a menu, a car's screen). `word` is the suffix of its test id. */
export type Control =
  {word: string; text?: string; on?: boolean; press(): void} | {word: string; value: string; type(text: string): void} | {word: string; lines: Line[]}

/** Rendered as a button if it has `press`. */
export type Line = {text: string; detail?: string; picture?: string; look?: 'tab' | 'heading' | 'tile' | 'message'; on?: boolean; press?(): void}

/** A simulated device: the state that the panel and the tests can set, and its controls in the panel. */
export type Device<State extends object> = {
  readonly only?: 'ios' | 'android' // not shown on the other system
  readonly state: Readonly<State>
  set(change: Partial<State>): void
  onChange(cb: (state: Readonly<State>, before: Readonly<State>) => void): Off
  rerender(): void // re-renders the panel when something other than the state has changed
  controls(): Control[]
  describe(): string
}

export type PhoneState = {
  os: 'ios' | 'android'
  appState: AppState
  turned: Turned
  locked: 'portrait' | 'landscape'
  bold: boolean
  font: number
  restricted: boolean
  spatial: boolean
  autoRotate: boolean
}
export type NetworkState = {connection: 'wifi' | 'cellular' | 'none' | 'undecided'; reported: ConnectionType | null; reachable: boolean | null}
export type LinksState = {address: string; last: string | null}
export type NotificationsState = {permission: Permission}
export type PlayerState = {
  source: string | null
  headers: string // names only
  position: number // s
  speed: number
  volume: number
  quality: number | null // bits per second
  mode: Mode
}
export type DownloadsState = {diskFull: boolean; memoryFull: boolean; assets: string}
export type Played = {
  episode: string
  mark?: string // of the user who has loaded it
  length: number // s, 0 when unknown
  position: number // s, at the time `at`
  at: number // ms
  rate: number
  state: CastState
  idleReason?: MediaStatus['idleReason']
}
export type CastDeviceState = {
  device: string | null // the receiver that this phone is connected to
  played: Record<string, Played | null> // by receiver
  refuses: boolean // the next connection or episode
  lockScreen: string
  episode: string
  error: string
}
export type AirplayState = {route: string}
export type CarPlayState = {connected: boolean; width: string; items: string} // the list's limits, as typed
export type AutoState = {
  connected: boolean
  permitted: boolean // to display over other apps
  launches: boolean // the car causes the next start
  position: string // s, as typed
}

export type Devices = {
  phone: Device<PhoneState>
  network: Device<NetworkState>
  links: Device<LinksState>
  notifications: Device<NotificationsState>
  player: Device<PlayerState>
  downloads: Device<DownloadsState>
  cast: Device<CastDeviceState>
  airplay: Device<AirplayState>
  carplay: Device<CarPlayState>
  auto: Device<AutoState>
}
