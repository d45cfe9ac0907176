import {HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {Episode} from '#/data/content/records'
import type {AppThunk} from '#/data/store/rootReducer'
import {requestOf} from './commands'
import {findVideo} from './startDownload'

/** True once per device: before the first download that includes a video. */
export const isFirstVideoDownload =
  (episode: Episode): AppThunk<Promise<boolean>> =>
  async (_dispatch, getState) => {
    if (!findVideo(episode, requestOf(getState(), episode.id)) || (await getAsyncStorageItem(HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL))) return false
    void setAsyncStorageItem(HAS_SHOWN_FIRST_TIME_DOWNLOAD_MODAL, true)
    return true
  }
