import {errorText, info, warn} from '#/core/logger/logger'
import {links} from '#/platform/links/links'

// An allowlist, because URLs also come from server texts and marketing cards: `javascript:` and `file:` must never open.
const OPENABLE = /^(https?|mailto|tel|brimola|brimolatest):/i

/** Opens deep links inside the app, and all other URLs in the in-app browser or another application. */
export function openUrl(url?: string | null, inApp = false): void {
  if (!url) return
  if (!OPENABLE.test(url)) {
    warn('openUrl refused an address', {url})
    return
  }
  const isBranchLink = links.leadsHere(url)
  info('Opening link', {isBranchLink, url})
  if (isBranchLink) {
    links.openOwnLink(url)
    return
  }
  const opening = inApp ? links.openInApp(url) : links.open(url)
  opening.catch(failure => warn('openUrl', {url, error: errorText(failure)}))
}
