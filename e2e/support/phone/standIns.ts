import type {Loose} from './engine'
import {animated} from './modules/animated'
import {casting} from './modules/casting'
import {network} from './modules/network'
import {outside} from './modules/outside'
import {player} from './modules/player'
import {smallModules} from './modules/smallModules'
import {storage} from './modules/storage'
import {toolkit} from './modules/toolkit'
import {worklets} from './modules/worklets'
import type {Phone} from './phone'

/** Fakes of native modules, by module name. Using a missing member is reported as a fault. */
export type StandIns = Record<string, (phone: Phone) => Loose>

export const standIns: StandIns = {...toolkit, ...network, ...storage, ...player, ...worklets, ...animated, ...smallModules, ...outside, ...casting}

/** Optional modules that the script looks up, but that a production build doesn't have. */
export const absent = new Set([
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
