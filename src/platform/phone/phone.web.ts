import app from '../../../app.json'
import type {Off} from '../contract'
import type {PhoneState} from '../devices/contract'
import type {AppState, Phone} from './contract'
import {phoneDevice, phoneEvents, pressBack, restart} from './phoneDevice'
import {measureText} from './textMeasure'

const ios = () => phoneDevice.state.os === 'ios'

function onField<Field extends keyof PhoneState>(field: Field, cb: (value: PhoneState[Field]) => void): Off {
  return phoneDevice.onChange((state, before) => state[field] !== before[field] && cb(state[field]))
}

/** Screen readers of a browser read out what changes in here. */
let spoken: HTMLElement | undefined
const SPOKEN_FOR_MS = 5000

function announce(text: string) {
  if (!spoken) {
    spoken = document.createElement('div')
    spoken.role = 'status'
    spoken.style.cssText = 'position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); white-space: nowrap'
    document.body.append(spoken)
  }
  // The same words once more are news too.
  const news = document.createTextNode(text)
  spoken.replaceChildren(news)
  // Later it is no longer true, and whoever reads to the end of the page would find it.
  setTimeout(() => news.remove(), SPOKEN_FOR_MS)
}

const appState = (): AppState => (globalThis.document?.visibilityState === 'hidden' ? 'background' : phoneDevice.state.appState)

/** A keyboard has Escape for it. The toolkit's own modals and the system's dialogs keep the key from the window while they are open. */
function onKey({key, target}: KeyboardEvent) {
  if (key === 'Escape' && !(target instanceof HTMLInputElement)) pressBack()
}

export const phone: Phone = {
  get os() {
    return phoneDevice.state.os
  },
  get osVersion() {
    return ios() ? '18.0' : '15'
  },
  get apiLevel() {
    return ios() ? 0 : 35
  },
  model: 'Browser',
  appVersion: app.expo.version,
  get buildNumber() {
    return ios() ? app.expo.ios.buildNumber : String(app.expo.android.versionCode)
  },
  get locale() {
    return (globalThis.navigator?.language ?? 'en-US').replace('-', '_')
  },
  get timeZone() {
    return Intl.DateTimeFormat().resolvedOptions().timeZone
  },
  screenHeight: () => null,
  fontScale: () => phoneDevice.state.font,
  nativeAnimations: false,
  scalesText: false,
  measureText,
  boldText: async () => phoneDevice.state.bold,
  onBoldText: cb => onField('bold', cb),
  announce,
  appState,
  onAppState(cb) {
    let last = appState()
    const look = () => {
      const now = appState()
      if (now === last) return
      last = now
      cb(now)
    }
    globalThis.document?.addEventListener('visibilitychange', look)
    const off = phoneDevice.onChange(look)
    return () => {
      globalThis.document?.removeEventListener('visibilitychange', look)
      off()
    }
  },
  memory: async () => null,
  onLowMemory: cb => phoneEvents.lowMemory.add(() => cb({})),
  onBack(cb) {
    globalThis.window?.addEventListener('keyup', onKey) // the same function is added once
    const answer = () => cb() // a member of its own, also where a function listens twice
    phoneEvents.back.add(answer)
    return () => void phoneEvents.back.delete(answer)
  },
  lockOrientation: locked => phoneDevice.set({locked}),
  autoRotate: async () => phoneDevice.state.autoRotate,
  onTurned: cb => onField('turned', cb),
  backgroundRestricted: async () => phoneDevice.state.restricted,
  tellsSpatialAudio: true,
  spatialAudio: async () => phoneDevice.state.spatial,
  onSpatialAudio: cb => onField('spatial', cb),
  restart,
  keepBootSplash: () => undefined,
  hideBootSplash: () => undefined,
  addDevMenuItem(title, run) {
    phoneEvents.menu.set(title, run)
    phoneDevice.redraw()
  },
}
