import type {VideoView} from 'expo-video'
import {createListeners} from '../listeners'
import type {Mode} from './contract'

let view: VideoView | null = null
let mode: Mode = 'inline'
let report: (mode: Mode, previous: Mode) => void = () => undefined
let mayLeaveWithVideo = false
const permissions = createListeners()

const unavailable = () => undefined // some devices don't support picture-in-picture

/** Our own layout fills the window, because expo-video's full screen would show its controls instead of ours. */
export function change(to: Mode) {
  if (to === mode) return
  const previous = mode
  mode = to
  report(to, previous)
}

export function watchPresentation(onChange: (mode: Mode, previous: Mode) => void) {
  report = onChange
}

export function showIn(to: VideoView | null) {
  view = to
}

export const fullScreen = () => change('fullscreen')

export function minimize() {
  if (mode === 'picture-in-picture') view?.stopPictureInPicture().catch(unavailable)
  change('inline')
}

export const enterPictureInPicture = () => void view?.startPictureInPicture().catch(unavailable)

/** Whether a video continues in picture-in-picture when the application goes to the background. */
export function allowPictureInPictureOnLeaving(allowed: boolean) {
  mayLeaveWithVideo = allowed
  permissions.notify()
}

export const leaving = {isAllowed: () => mayLeaveWithVideo, subscribe: permissions.add}
