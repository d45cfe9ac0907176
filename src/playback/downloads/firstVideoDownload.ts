import {HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {episodeHasVideo} from '#/data/content/media'
import type {Episode} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import type {AsyncAction} from '#/data/store/rootReducer'

/** True once on a device: for the first download that would bring a video along. */
export const isFirstVideoDownload =
  (episode: Episode): AsyncAction<Promise<boolean>> =>
  async (_dispatch, getState) => {
    const {customer, config, settings} = getState()
    const bringsVideo = hasBrimolaPlus(customer.customer) && config.video.enabled && episodeHasVideo({episode}) && !settings.settings.audioOnlyDownload
    if (!bringsVideo || (await getAsyncStorageItem(HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL))) return false
    void setAsyncStorageItem(HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL, true)
    return true
  }
