import {phone} from '../phone/phone'
import type {Mode} from './contract'
import {mediaElement} from './mediaElement'

let mode: Mode = 'inline'
let report: (mode: Mode, previous: Mode) => void = () => undefined
let mayLeaveWithVideo = false
let hasLeftWithVideo = false

const playsVideo = () => !mediaElement().paused && mediaElement().videoWidth > 0
const refused = () => undefined // browsers require a user gesture; our layout changes anyway

function change(to: Mode) {
  if (to === mode) return
  const previous = mode
  mode = to
  hasLeftWithVideo = false
  report(to, previous)
}

/** Also reports when the user leaves full screen or picture-in-picture with the browser's own controls. */
export function watchPresentation(onChange: (mode: Mode, previous: Mode) => void) {
  report = onChange
  document.addEventListener('fullscreenchange', () => !document.fullscreenElement && mode === 'fullscreen' && change('inline'))
  mediaElement().addEventListener('enterpictureinpicture', () => change('picture-in-picture'))
  mediaElement().addEventListener('leavepictureinpicture', () => mode === 'picture-in-picture' && change('inline'))
  phone.onAppState(state => {
    if (state === 'background' && mayLeaveWithVideo && playsVideo()) {
      change('picture-in-picture')
      hasLeftWithVideo = true
    } else if (state === 'active' && hasLeftWithVideo) minimize()
  })
}

export function fullScreen() {
  change('fullscreen')
  document.documentElement.requestFullscreen?.().catch(refused)
}

export function minimize() {
  if (mode === 'inline') return
  if (document.fullscreenElement) document.exitFullscreen().catch(refused)
  if (document.pictureInPictureElement) document.exitPictureInPicture().catch(refused)
  change('inline')
}

export function enterPictureInPicture() {
  if (playsVideo()) mediaElement().requestPictureInPicture?.().catch(refused)
}

/** Whether a video continues in picture-in-picture when the application goes to the background. */
export function allowPictureInPictureOnLeaving(allowed: boolean) {
  mayLeaveWithVideo = allowed
}
