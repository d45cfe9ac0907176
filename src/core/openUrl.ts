import {errorText, info, warn} from '#/core/logger/logger'
import {links} from '#/platform/links/links'

// Addresses also come from server texts and marketing cards: nothing that runs script or reads files may open.
const OPENABLE = /^(https?|mailto|tel|brimola|brimolatest):/i

/** Opens an address where it belongs: in the application, in the in-app browser or outside. */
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
