import {monitoring} from '#/platform/monitoring/monitoring'

export function clearUserIdentifiersForEmbrace() {
  monitoring.setUserIdentifier(null)
  monitoring.setUsername(null)
  monitoring.setUserEmail(null)
}
