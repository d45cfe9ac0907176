import {error, errorText, info, trace} from '#/core/logger/logger'
import {REGIONINFO_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {fetchGeoRegionInfo} from '#/data/api/rest'
import {moduleState} from '#/data/session/signOutHooks'
import {isRecent} from '#/platform/clock/recent'
import type {SiteMode} from './wordmarks'

type RegionInfo = {region?: string; regionEnabledModes: string[]}

type RegionDocument = {enabledModes?: string[]; browsingRegion?: string}

const cache = moduleState('device', () => ({fetchedAt: 0, response: Promise.resolve<RegionDocument>({})}))

async function fetchRegionDocument(): Promise<RegionDocument> {
  if (!isRecent(cache.value.fetchedAt)) cache.value = {fetchedAt: Date.now(), response: fetchGeoRegionInfo()}
  const document = (await cache.value.response) ?? {}
  if (!document.browsingRegion) cache.value.fetchedAt = 0 // don't cache an unknown region
  return document
}

/** The site modes enabled in the user's region, or null if the request fails. */
export async function fetchRegionInfo(siteMode?: SiteMode): Promise<RegionInfo | null> {
  try {
    const document = await fetchRegionDocument()
    info('[Config] fetchRegionInfo', document)
    trace('[Config] adding default items, ie. HOME', siteMode)
    const {enabledModes = [], browsingRegion} = document
    const defaultModes = (siteMode as {defaultModes: string[]}).defaultModes.filter(mode => !enabledModes.includes(mode))
    return {region: browsingRegion, regionEnabledModes: [...defaultModes, ...enabledModes]}
  } catch (failure) {
    error(`[Config] fetchRegionInfo: ${errorText(failure)}`)
    return null
  }
}

export const writeAsyncRegionInfo = (regionInfo: RegionInfo) => setAsyncStorageItem(REGIONINFO_KEY, regionInfo)

export async function readAsyncRegionInfo(): Promise<RegionInfo> {
  const stored = ((await getAsyncStorageItem(REGIONINFO_KEY, {})) ?? {}) as Partial<RegionInfo>
  return {region: stored.region, regionEnabledModes: Array.isArray(stored.regionEnabledModes) ? stored.regionEnabledModes : []}
}
