import type {Control, Device, PhoneState} from '../devices/contract'
import {createDevice} from '../devices/device'
import {createListeners} from '../listeners'
import {cancelSystemDialog} from '../systemDialog'

const FONT_SCALES = [1, 1.5, 2]
const OS_KEY = 'phone.os'

function chosenOs(): PhoneState['os'] {
  if (typeof location === 'undefined') return 'android'
  const named = new URLSearchParams(location.search).get('os')
  if (named) localStorage.setItem(OS_KEY, named)
  return (named ?? localStorage.getItem(OS_KEY)) === 'ios' ? 'ios' : 'android'
}

/** Events that don't change the phone's state. */
export const phoneEvents = {back: new Set<() => boolean>(), lowMemory: createListeners(), menu: new Map<string, () => void>()}

/** Calls the newest handler first, until one returns true. A dialog of the system comes before all of them. */
export const pressBack = () => void (cancelSystemDialog() || [...phoneEvents.back].reverse().some(handled => handled()))

export function restart() {
  window.dispatchEvent(new Event('restart')) // the panel clears its devices until the phone has reloaded
  location.reload()
}

function changeFont() {
  const {font, os} = phoneDevice.state
  phoneDevice.set({font: FONT_SCALES[FONT_SCALES.indexOf(font) + 1] ?? 1})
  if (os === 'android') restart() // Android restarts the application; on iOS it reads the font scale when it returns to the foreground
}

export const phoneDevice: Device<PhoneState> = createDevice('phone', {
  initial: () => ({
    os: chosenOs(),
    appState: 'active',
    turned: 'portrait',
    locked: 'portrait',
    bold: false,
    font: 1,
    restricted: false,
    spatial: false,
    autoRotate: true,
  }),
  transient: ['os', 'appState', 'locked'],
  controls() {
    const {state, set} = phoneDevice
    const toggle = (word: string, field: 'bold' | 'restricted' | 'spatial' | 'autoRotate'): Control => ({
      word,
      on: state[field],
      press: () => set({[field]: !phoneDevice.state[field]}),
    })
    return [
      ...(['active', 'inactive', 'background'] as const).map(appState => ({word: appState, on: state.appState === appState, press: () => set({appState})})),
      {word: 'back', press: pressBack},
      ...(['portrait', 'landscape-left', 'landscape-right'] as const).map(turned => ({word: turned, on: state.turned === turned, press: () => set({turned})})),
      toggle('bold', 'bold'),
      {word: 'font', text: `font ${state.font}`, press: changeFont},
      {word: 'memory', press: phoneEvents.lowMemory.notify},
      toggle('restricted', 'restricted'),
      toggle('spatial', 'spatial'),
      toggle('auto-rotate', 'autoRotate'),
      {word: 'restart', press: restart},
      {word: 'menu', lines: [...phoneEvents.menu].map(([text, press]) => ({text, press}))},
    ]
  },
})
