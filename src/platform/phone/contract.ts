import type {Off} from '../contract'

export type AppState = 'active' | 'inactive' | 'background'
export type Memory = {appUsed: number; systemTotal: number; systemFree: number; systemUsed: number} // MB
export type TextToMeasure = {text: string; width: number; fontSize: number; fontFamily: string}
export type MeasuredText = {lineCount: number; width: number}
export type Turned = 'portrait' | 'landscape-left' | 'landscape-right'

export type Phone = {
  os: 'ios' | 'android'
  osVersion: string
  apiLevel: number // 0 on iOS
  model: string
  appVersion: string
  buildNumber: string
  locale: string // "en_US"
  timeZone: string // "Europe/Berlin"
  screenHeight(): number | null // points; null: use the window's
  fontScale(): number
  nativeAnimations: boolean // animations can run off the JavaScript thread
  scalesText: boolean // the system scales text itself, as phones do
  measureText(o: TextToMeasure): Promise<MeasuredText>
  boldText(): Promise<boolean>
  onBoldText(cb: (on: boolean) => void): Off
  announce(text: string): void // queued after the screen reader's current speech
  appState(): AppState
  onAppState(cb: (state: AppState) => void): Off
  memory(): Promise<Memory | null>
  onLowMemory(cb: (memory: Partial<Memory>) => void): Off
  onBack(cb: () => boolean): Off // newest first; true: handled
  lockOrientation(to: 'portrait' | 'landscape'): void
  autoRotate(): Promise<boolean>
  onTurned(cb: (to: Turned) => void): Off
  isBackgroundRestricted(): Promise<boolean> // Android
  supportsSpatialAudio: boolean // whether the next two are supported
  spatialAudio(): Promise<boolean> // iOS
  onSpatialAudio(cb: (on: boolean) => void): Off // iOS
  restart(): void
  keepBootSplash(): void // until `hideBootSplash`; call it while the script loads
  hideBootSplash(): void
  addDevMenuItem(title: string, run: () => void): void
}

/**
 * Dates are "yyyy-MM-dd"; an empty `value` opens on today.
 * On Android a dialog that opens on mount and calls `onChange` once, with null if the user cancels.
 * On iOS an inline picker that calls `onChange` on each change.
 */
export type DateFieldProps = {value: string; maximum?: string; onChange(date: string | null): void}
