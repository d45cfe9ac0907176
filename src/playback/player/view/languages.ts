import {moduleState} from '#/data/session/signOutHooks'
import type {Languages} from '#/platform/player/contract'
import {setLanguage} from '../adapter'

// Remembers the audio and subtitle languages that the user has chosen, for the next video and for reloads.

/** Stored by name, since each video has its own tracks. */
const chosen = moduleState('user', (): {sound?: string; subtitle?: string} => ({}))

export function chooseLanguage({sounds, subtitles}: Languages, {sound, subtitle}: Partial<Pick<Languages, 'sound' | 'subtitle'>>) {
  if (sound != null) chosen.value.sound = sounds[sound]
  if (subtitle !== undefined) chosen.value.subtitle = subtitle === null ? undefined : subtitles[subtitle]
  setLanguage({sound, subtitle})
}

/** Returns a callback for the language events of one video. It applies each choice only once, so that later changes by the player are kept. */
export function restoreLanguages() {
  const pending = {...chosen.value}
  return (languages: Languages) => {
    const sound = languages.sounds.indexOf(pending.sound ?? '')
    const subtitle = languages.subtitles.indexOf(pending.subtitle ?? '')
    if (sound >= 0) {
      pending.sound = undefined
      if (sound !== languages.sound) setLanguage({sound})
    }
    if (subtitle >= 0) {
      pending.subtitle = undefined
      if (subtitle !== languages.subtitle) setLanguage({subtitle})
    }
  }
}
