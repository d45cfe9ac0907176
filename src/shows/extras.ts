import {errorText, info, trace} from '#/core/logger/logger'
import {EXTRAS_VIEW_PREFIX_KEY, keyOf} from '#/core/storage/keys'
import {getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import type {Episode} from '#/data/content/records'
import {serverDate, serverNow} from '#/platform/clock/clock'

const WEEK_MS = 7 * 24 * 60 * 60 * 1000
const NEVER = new Date(0).toISOString()

const visitKey = (seriesID: string) => keyOf(EXTRAS_VIEW_PREFIX_KEY, seriesID)

/** Stores when the user last opened the show's extras. */
export const recordExtrasVisit = (seriesID: string) => setAsyncStorageItem(visitKey(seriesID), serverDate(), false)

/** Whether the newest extra, the first one, was released in the past week and after the last visit. */
export async function hasNewExtrasPastWeek({extrasEpisodes, seriesID}: {extrasEpisodes?: Episode[] | null; seriesID: string}): Promise<boolean> {
  const newest = extrasEpisodes?.[0]
  if (!newest) return false
  try {
    const lastVisit = await getAsyncStorageItem(visitKey(seriesID), NEVER, false)
    const released = newest.releaseDatePlus || newest.releaseDate || ''
    const isRecent = Date.parse(released) > serverNow() - WEEK_MS
    const isNew = isRecent && released > lastVisit
    trace(`hasNewExtrasPastWeek:: ${isNew}`)
    if (!isRecent) void removeAsyncStorageItem(visitKey(seriesID))
    return isNew
  } catch (failure) {
    info(`hasNewExtrasPastWeek error: ${errorText(failure)}`)
    return false
  }
}
