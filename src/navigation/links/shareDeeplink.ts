import {errorText, warn} from '#/core/logger/logger'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {latestOnly} from '#/platform/async/staleResponses'
import {links} from '#/platform/links/links'
import {share} from '#/platform/share/share'
import {parseDeeplinkDataToShare} from './table'

export type Shared = Parameters<typeof parseDeeplinkDataToShare>[0]

const LINK_PROPERTIES = {feature: 'share', channel: 'BrimolaApp'}
const PREVIEW_SIZE = {$og_image_width: 800, $og_image_height: 800}

/** On a slow network the user may press the button several times, but only one sheet must open. */
const requests = latestOnly()

/** Identifies the player and the modals that cover the screen. */
const getOverlays = ({audioPlayer, modal}: RootState) => `${audioPlayer.playerVisible} ${Object.values(modal.modals).map(({id}) => id)}`

/** Opens the system's share sheet with a short link to an episode or a show, unless the user has navigated away before the link is ready. */
export const shareDeeplink =
  (shared: Shared, isInFront = () => true): AppThunk<Promise<void>> =>
  async (_dispatch, getState) => {
    const isLatest = requests.begin()
    const overlays = getOverlays(getState())
    try {
      const {id, deeplinkPath, title, contentDescription, desktopUrl, ogTitle, ogDescription, ogImageUrl} = parseDeeplinkDataToShare(shared)
      if (!id || !deeplinkPath) throw new Error('Missing data for deeplink')
      const preview = {$desktop_url: desktopUrl, $og_title: ogTitle, $og_description: ogDescription, $og_image_url: ogImageUrl, ...PREVIEW_SIZE}
      const hasPreview = getState().config.share_link_og_tags_enabled
      const {url} = await links.createShortLink(id, {title, contentDescription}, LINK_PROPERTIES, {$deeplink_path: deeplinkPath, ...(hasPreview && preview)})
      if (isLatest() && isInFront() && getOverlays(getState()) === overlays) await share.open({url})
    } catch (failure) {
      warn('shareDeeplink', {error: errorText(failure)})
    }
  }
