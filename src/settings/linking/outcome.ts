import type {ThirdPartyName} from '#/accounts/session/onboardingTexts'

// The listener may leave My Account while an account is being linked, and open it again: whichever screen is shown at the end tells the outcome.

type ShowOutcome = (linked?: ThirdPartyName) => Promise<unknown>

const shown = new Set<ShowOutcome>()

/** Returns how to stop. */
export function onOutcome(show: ShowOutcome) {
  shown.add(show)
  return () => void shown.delete(show)
}

/** Called after every attempt to link or to unlink. Completes when the screen shows what the server says. */
export const showOutcome: ShowOutcome = linked => Promise.all([...shown].map(show => show(linked)))
