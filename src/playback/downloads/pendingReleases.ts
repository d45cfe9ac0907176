import {updateSettings} from '#/data/settings/settingsStore'
import type {AppThunk, RootState} from '#/data/store/rootReducer'
import {isAssetOf} from './engine'

// New episodes that were found but not downloaded yet. They are stored with the user's settings, so they survive being offline and closing the
// app. Any action of the user on an episode removes it from the list.

const NONE: readonly string[] = []

export const getPendingReleases = ({settings}: Pick<RootState, 'settings'>): readonly string[] => settings.settings.newReleases ?? NONE

/** True for automatic downloads, whose failures are not shown to the user. */
export const isPendingRelease = (state: Pick<RootState, 'settings'>, assetID: string): boolean => getPendingReleases(state).some(id => isAssetOf(assetID, id))

export const addPendingReleases =
  (found: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    const newReleases = [...new Set([...getPendingReleases(getState()), ...found])]
    void dispatch(updateSettings({settingsToUpdate: {newReleases}}))
  }

export const dropPendingReleases =
  (isDone: (episodeId: string) => boolean): AppThunk =>
  (dispatch, getState) => {
    const pending = getPendingReleases(getState())
    const newReleases = pending.filter(id => !isDone(id))
    if (newReleases.length < pending.length) void dispatch(updateSettings({settingsToUpdate: {newReleases}}))
  }
