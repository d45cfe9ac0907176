import {moduleState} from '#/data/session/signOutHooks'
import type {Languages} from '#/platform/player/contract'
import {setLanguage} from '../adapter'

// What a listener has chosen to hear and read holds for the next film, too, and for the same one when it is loaded again.

/** By name: each film has lists of its own. */
const chosen = moduleState('user', (): {sound?: string; subtitle?: string} => ({}))

export function chooseLanguage({sounds, subtitles}: Languages, {sound, subtitle}: Partial<Pick<Languages, 'sound' | 'subtitle'>>) {
  if (sound != null) chosen.value.sound = sounds[sound]
  if (subtitle !== undefined) chosen.value.subtitle = subtitle === null ? undefined : subtitles[subtitle]
  setLanguage({sound, subtitle})
}

/** Gives what follows the reports of one film. Each choice is made once: whatever the player makes of it then stays. */
export function recallLanguages() {
  const open = {...chosen.value}
  return (languages: Languages) => {
    const sound = languages.sounds.indexOf(open.sound ?? '')
    const subtitle = languages.subtitles.indexOf(open.subtitle ?? '')
    if (sound >= 0) {
      open.sound = undefined
      if (sound !== languages.sound) setLanguage({sound})
    }
    if (subtitle >= 0) {
      open.subtitle = undefined
      if (subtitle !== languages.subtitle) setLanguage({subtitle})
    }
  }
}
