import {HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {Episode} from '#/data/content/records'
import type {AsyncAction} from '#/data/store/rootReducer'
import {requestOf} from './commands'
import {findFilm} from './startDownload'

/** True once on a device: for the first download that would bring a video along. */
export const isFirstVideoDownload =
  (episode: Episode): AsyncAction<Promise<boolean>> =>
  async (_dispatch, getState) => {
    if (!findFilm(episode, requestOf(getState(), episode.id)) || (await getAsyncStorageItem(HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL))) return false
    void setAsyncStorageItem(HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL, true)
    return true
  }
