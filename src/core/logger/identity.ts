import {monitoring} from '#/platform/monitoring/monitoring'

/** The monitoring service forgets who is listening. */
export function clearUserIdentifiersForEmbrace() {
  monitoring.setUserIdentifier(null)
  monitoring.setUsername(null)
  monitoring.setUserEmail(null)
}
