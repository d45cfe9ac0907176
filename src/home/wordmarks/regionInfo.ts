import {error, errorText, info, trace} from '#/core/logger/logger'
import {REGIONINFO_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {fetchGeoRegionInfo} from '#/data/api/rest'
import type {SiteMode} from './wordmarks'

export type RegionInfo = {region?: string; regionEnabledModes: string[]}

type RegionDocument = {enabledModes?: string[]; browsingRegion?: string}

/** The site modes enabled where the listener is; null when they could not be told. */
export async function fetchRegionInfo(siteMode?: SiteMode): Promise<RegionInfo | null> {
  try {
    const document: RegionDocument = (await fetchGeoRegionInfo()) ?? {}
    info('[Config] fetchRegionInfo', document)
    trace('[Config] adding default items, ie. HOME', siteMode)
    const {enabledModes = [], browsingRegion} = document
    const always = (siteMode as {defaultModes: string[]}).defaultModes.filter(mode => !enabledModes.includes(mode))
    return {region: browsingRegion, regionEnabledModes: [...always, ...enabledModes]}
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
