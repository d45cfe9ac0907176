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

/** An ARIA live region: screen readers announce its changes. */
let liveRegion: HTMLElement | undefined
const CLEAR_AFTER_MS = 5000

function announce(text: string) {
  if (!liveRegion) {
    liveRegion = document.createElement('div')
    liveRegion.role = 'status'
    liveRegion.style.cssText = 'position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); white-space: nowrap'
    document.body.append(liveRegion)
  }
  // A new text node, so that a repeated text is announced again.
  const node = document.createTextNode(text)
  liveRegion.replaceChildren(node)
  // Removed after a while, because a screen reader would find the outdated text at the end of the page.
  setTimeout(() => node.remove(), CLEAR_AFTER_MS)
}

const appState = (): AppState => (globalThis.document?.visibilityState === 'hidden' ? 'background' : phoneDevice.state.appState)

/** Escape is the back button. Open modals and system dialogs handle the key before it reaches the window. */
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
    const check = () => {
      const now = appState()
      if (now === last) return
      last = now
      cb(now)
    }
    globalThis.document?.addEventListener('visibilitychange', check)
    const off = phoneDevice.onChange(check)
    return () => {
      globalThis.document?.removeEventListener('visibilitychange', check)
      off()
    }
  },
  memory: async () => null,
  onLowMemory: cb => phoneEvents.lowMemory.add(() => cb({})),
  onBack(cb) {
    globalThis.window?.addEventListener('keyup', onKey) // no-op if already added
    const handler = () => cb() // a new function, so that the same callback can be added twice
    phoneEvents.back.add(handler)
    return () => void phoneEvents.back.delete(handler)
  },
  lockOrientation: locked => phoneDevice.set({locked}),
  autoRotate: async () => phoneDevice.state.autoRotate,
  onTurned: cb => onField('turned', cb),
  isBackgroundRestricted: async () => phoneDevice.state.restricted,
  supportsSpatialAudio: true,
  spatialAudio: async () => phoneDevice.state.spatial,
  onSpatialAudio: cb => onField('spatial', cb),
  restart,
  keepBootSplash: () => undefined,
  hideBootSplash: () => undefined,
  addDevMenuItem(title, run) {
    phoneEvents.menu.set(title, run)
    phoneDevice.rerender()
  },
}
