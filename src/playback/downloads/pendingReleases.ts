import {updateSettings} from '#/data/settings/settingsStore'
import type {AsyncAction, RootState} from '#/data/store/rootReducer'
import {isAssetOf} from './engine'

// New episodes that were found and are not on the device yet. They are kept with the listener's settings: neither a lost network nor the end
// of the application makes them forgotten. Whatever the listener decides about one of them takes it out.

const NONE: readonly string[] = []

export const getPendingReleases = ({settings}: Pick<RootState, 'settings'>): readonly string[] => settings.settings.newReleases ?? NONE

/** Whether the application itself has asked for this download: nobody waits for it, and nobody wants to hear why it does not come. */
export const isPendingRelease = (state: Pick<RootState, 'settings'>, assetID: string): boolean => getPendingReleases(state).some(id => isAssetOf(assetID, id))

export const addPendingReleases =
  (found: readonly string[]): AsyncAction<void> =>
  (dispatch, getState) => {
    const newReleases = [...new Set([...getPendingReleases(getState()), ...found])]
    void dispatch(updateSettings({settingsToUpdate: {newReleases}}))
  }

export const dropPendingReleases =
  (isSettled: (episodeId: string) => boolean): AsyncAction<void> =>
  (dispatch, getState) => {
    const pending = getPendingReleases(getState())
    const newReleases = pending.filter(id => !isSettled(id))
    if (newReleases.length < pending.length) void dispatch(updateSettings({settingsToUpdate: {newReleases}}))
  }
