import {curatedMixStorageKey} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {getUserIdSilently} from '#/data/session/currentUser'
import {runExclusive} from '#/platform/async/runExclusive'
import type {AppThunk} from '../rootReducer'
import {type CuratedMixStorage, SET_CURATED_MIX_STORAGE} from '../slices/listeningHistory'

/** Changes the map in the storage, because the slice may not have loaded it yet. `change` returns undefined if there is nothing to change. */
const changeCuratedMixStorage =
  (change: (stored: CuratedMixStorage) => CuratedMixStorage | undefined): AppThunk<Promise<void>> =>
  async dispatch => {
    const username = getUserIdSilently()
    if (!username) return
    const key = curatedMixStorageKey(username)
    await runExclusive(key, async () => {
      const stored = await getAsyncStorageItem<CuratedMixStorage>(key, {})
      const curatedMixStorage = change(stored)
      if (!curatedMixStorage) return
      if (curatedMixStorage !== stored) await setAsyncStorageItem(key, curatedMixStorage)
      if (getUserIdSilently() === username) dispatch({type: SET_CURATED_MIX_STORAGE, payload: {curatedMixStorage}})
    })
  }

export const addEntryToCuratedMixStorage = ({episodeID, curatedMixId}: {episodeID: string; curatedMixId: string}) =>
  changeCuratedMixStorage(stored => (stored[episodeID]?.id === curatedMixId ? undefined : {...stored, [episodeID]: {id: curatedMixId}}))

export const removeEntryFromCuratedMixStorage = ({episodeID}: {episodeID: string}) =>
  changeCuratedMixStorage(({[episodeID]: removed, ...others}) => (removed ? others : undefined))

/** Loads the map that is stored for the signed-in user. */
export const initializeCuratedMixStorage = () => changeCuratedMixStorage(stored => stored)
