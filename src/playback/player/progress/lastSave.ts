import {LAST_SAVE_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {Place} from '#/data/content/progress'
import {moduleState} from '#/data/session/signOutHooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {getReceiversEpisodeID, isCurrentEpisode} from '#/data/store/selectors'

/** The last position that this device has saved. `mark` names the cast receiver's episode that continues it; null: the phone itself. */
export type LastSave = Place & {episodeID: string; mark?: string | null}

const lastSave = moduleState('user', () => ({current: null as LastSave | null}))

export const getLastSave = (): LastSave | null => lastSave.value.current

/** Call before `getLastSave`: the last save may be from before this start. */
export async function restoreLastSave(): Promise<void> {
  const {value} = lastSave
  const stored = await getAsyncStorageItem<LastSave>(LAST_SAVE_KEY)
  value.current ??= stored
}

export function setLastSave(place: LastSave) {
  lastSave.value.current = place
  void setAsyncStorageItem(LAST_SAVE_KEY, place)
}

export const noteLastSave =
  (episodeID: string, place: Place, isProvisional: boolean): AppThunk =>
  (_dispatch, getState) => {
    const isCurrent = isCurrentEpisode(getState(), episodeID)
    // The user has marked an episode as played that is not in the player.
    if (!isCurrent && getLastSave()?.episodeID !== episodeID) return
    const {mediaStatus} = getState().chromecast
    const isFollowed = isCurrent && mediaStatus && getReceiversEpisodeID(getState()) === episodeID
    const mark = isFollowed ? mediaStatus.mediaInfo?.customData?.mark : null
    // The receiver may still be moved to a newer position.
    if (mark === null || !isProvisional) setLastSave({...place, episodeID, mark})
  }

/** Call when the receiver has not reached the position that was saved. */
export function disownLastSave() {
  const place = getLastSave()
  if (place) setLastSave({...place, mark: null})
}
