import {error, errorText, info, trace} from '#/core/logger/logger'
import {REGIONINFO_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {fetchGeoRegionInfo} from '#/data/api/rest'
import {moduleState} from '#/data/session/signOutHooks'
import {isRecent} from '#/platform/clock/recent'
import type {SiteMode} from './wordmarks'

type RegionInfo = {region?: string; regionEnabledModes: string[]}

type RegionDocument = {enabledModes?: string[]; browsingRegion?: string}

const asked = moduleState('device', () => ({at: 0, answer: Promise.resolve<RegionDocument>({})}))

async function askForRegion(): Promise<RegionDocument> {
  if (!isRecent(asked.value.at)) asked.value = {at: Date.now(), answer: fetchGeoRegionInfo()}
  const document = (await asked.value.answer) ?? {}
  if (!document.browsingRegion) asked.value.at = 0 // it could not be told
  return document
}

/** The site modes enabled where the listener is; null when they could not be told. */
export async function fetchRegionInfo(siteMode?: SiteMode): Promise<RegionInfo | null> {
  try {
    const document = await askForRegion()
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
