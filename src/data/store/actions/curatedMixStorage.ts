import {curatedMixStorageKey} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {getCurrentUser} from '#/data/session/currentUser'
import type {AsyncAction} from '../rootReducer'
import {type CuratedMixStorage, SET_CURATED_MIX_STORAGE} from '../slices/listeningHistory'

export const setCuratedMixStorage =
  ({curatedMixStorage, bypassAsyncStorage = false}: {curatedMixStorage: CuratedMixStorage; bypassAsyncStorage?: boolean}): AsyncAction<void> =>
  dispatch => {
    const username = getCurrentUser()?.username
    if (username && !bypassAsyncStorage) void setAsyncStorageItem(curatedMixStorageKey(username), curatedMixStorage)
    dispatch({type: SET_CURATED_MIX_STORAGE, payload: {curatedMixStorage}})
  }

export const addEntryToCuratedMixStorage =
  ({episodeID, curatedMixId}: {episodeID: string; curatedMixId: string}): AsyncAction<void> =>
  (dispatch, getState) => {
    const {curatedMixStorage} = getState().listeningHistory
    dispatch(setCuratedMixStorage({curatedMixStorage: {...curatedMixStorage, [episodeID]: {id: curatedMixId}}}))
  }

export const removeEntryFromCuratedMixStorage =
  ({episodeID}: {episodeID: string}): AsyncAction<void> =>
  (dispatch, getState) => {
    const {[episodeID]: _removed, ...curatedMixStorage} = getState().listeningHistory.curatedMixStorage
    dispatch(setCuratedMixStorage({curatedMixStorage}))
  }

/** Brings back what the signed-in listener had on this device. */
export const initializeCuratedMixStorage = (): AsyncAction => async dispatch => {
  const username = getCurrentUser()?.username
  if (!username) return
  const curatedMixStorage = await getAsyncStorageItem<CuratedMixStorage>(curatedMixStorageKey(username), {})
  dispatch(setCuratedMixStorage({curatedMixStorage: {...curatedMixStorage}, bypassAsyncStorage: true}))
}
