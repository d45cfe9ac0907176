import type {ThirdPartyName} from '#/accounts/session/onboardingTexts'

// The user may close and reopen My Account while an account is being linked: whichever instance is mounted at the end shows the outcome.

type ShowOutcome = (linked?: ThirdPartyName) => Promise<unknown>

const listeners = new Set<ShowOutcome>()

/** Returns a cleanup function. */
export function onOutcome(show: ShowOutcome) {
  listeners.add(show)
  return () => void listeners.delete(show)
}

/** Called after every attempt to link or unlink. Resolves once the screen shows the server's state. */
export const showOutcome: ShowOutcome = linked => Promise.all([...listeners].map(show => show(linked)))
