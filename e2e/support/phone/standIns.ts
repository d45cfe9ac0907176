import type {Loose} from './engine'
import {animated} from './modules/animated'
import {kits} from './modules/kits'
import {network} from './modules/network'
import {outside} from './modules/outside'
import {player} from './modules/player'
import {storage} from './modules/storage'
import {toolkit} from './modules/toolkit'
import {worklets} from './modules/worklets'
import type {Phone} from './phone'

/** What takes the place of a native module. Its members are the module's own; one that is missing fails by its name. */
export type StandIns = Record<string, (phone: Phone) => Loose>

export const standIns: StandIns = {...toolkit, ...network, ...storage, ...player, ...worklets, ...animated, ...kits, ...outside}

/** Modules that the script asks for and a released application does not have either. */
export const absent = new Set([
  'NativePerformanceCxx', // the script then keeps its own clock
  'NativeUnimoduleProxy',
  'NativeModulesProxy',
  'ExpoUpdates',
  'EXDevLauncher',
  'ExpoGo',
  'ExpoObserve',
  'ExpoAppMetrics',
  'PlatformLocalStorage',
  'RNC_AsyncSQLiteDBStorage',
  'ExpoFontUtils',
  'RNEdgeToEdge',
])
