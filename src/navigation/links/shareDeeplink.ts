import {errorText, warn} from '#/core/logger/logger'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {latestOnly} from '#/platform/async/staleResponses'
import {links} from '#/platform/links/links'
import {share} from '#/platform/share/share'
import {parseDeeplinkDataToShare} from './table'

export type Shared = Parameters<typeof parseDeeplinkDataToShare>[0]

const USE = {feature: 'share', channel: 'BrimolaApp'}
const PREVIEW_SIZE = {$og_image_width: 800, $og_image_height: 800}

/** Whoever hears nothing on a slow network presses again, and wants one sheet all the same. */
const presses = latestOnly()

/** What lies over the screens: the player, and a modal over all of it. */
const getCover = ({audioPlayer, modal}: RootState) => `${audioPlayer.playerVisible} ${Object.values(modal.modals).map(({id}) => id)}`

/** Hands a short link to an episode or a show to the system's share sheet, unless the listener has gone on before there is one. */
export const shareDeeplink =
  (shared: Shared, isInFront = () => true): AsyncAction =>
  async (_dispatch, getState) => {
    const isNewest = presses.begin()
    const cover = getCover(getState())
    try {
      const {id, deeplinkPath, title, contentDescription, desktopUrl, ogTitle, ogDescription, ogImageUrl} = parseDeeplinkDataToShare(shared)
      if (!id || !deeplinkPath) throw new Error('Missing data for deeplink')
      const preview = {$desktop_url: desktopUrl, $og_title: ogTitle, $og_description: ogDescription, $og_image_url: ogImageUrl, ...PREVIEW_SIZE}
      const hasPreview = getState().config.share_link_og_tags_enabled
      const {url} = await links.createShortLink(id, {title, contentDescription}, USE, {$deeplink_path: deeplinkPath, ...(hasPreview && preview)})
      if (isNewest() && isInFront() && getCover(getState()) === cover) await share.open({url})
    } catch (failure) {
      warn('shareDeeplink', {error: errorText(failure)})
    }
  }
