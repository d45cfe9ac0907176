import type {BrimolaConfig, WordmarkRecord} from '#/core/config/defaults'
import {trace, warn} from '#/core/logger/logger'
import {APP_MODES} from '#/data/content/appMode'
import type {AppMode, AppModeState} from '#/data/store/slices/appMode'
import {getDeeplinkConfig, getHomeOfLink, parseDeeplinkPath, parseNonBranchLink} from '#/navigation/links/table'

export const WORDMARK_HOMEPAGES = {HOME: 'home', HOME_KIDS: 'home-kids', HOME_VELMORA: 'home-velmora', DUNMARCH: 'home-dunmarch'} as const
export const WORDMARK_TYPE_DEEPLINK = 'deeplink'
const VISIBILITY_ALL = 'all'
const VISIBILITY_FREE = 'free'
const VISIBILITY_BRIMOLA_PLUS = 'brimolaPlus'

const WORDMARK_BRIMOLA_WIDTH = 109
const WORDMARK_BRIMOLAPLUS_WIDTH = 122
const WORDMARK_DEFAULT_HEIGHT = 16
export const WORDMARK_GAP = 16

export type Wordmark = WordmarkRecord
export type SiteMode = Partial<BrimolaConfig['site_mode']>

/** Fallback for a missing or empty list. */
const defaultWordmarkList: Wordmark[] = [{name: 'All Content', type: 'filter', value: WORDMARK_HOMEPAGES.HOME, visibility: VISIBILITY_ALL}]

const text = (value: unknown) => (value === undefined || value === null ? '' : String(value))
const number = (value: unknown) => Number(value) || 0
const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

const parseImage = (image: unknown) => (isRecord(image) ? {uri: text(image.uri), width: number(image.width), height: number(image.height)} : undefined)

function parseWordmark(configured: unknown): Wordmark | undefined {
  if (!isRecord(configured)) return undefined
  return {
    name: text(configured.name),
    type: text(configured.type),
    value: text(configured.value),
    visibility: text(configured.visibility) as Wordmark['visibility'],
    genre: text(configured.genre),
    image: parseImage(configured.image),
    imagePlus: parseImage(configured.imagePlus),
  }
}

export const ingestWordmarksFromConfig = (configured: unknown): Wordmark[] =>
  Array.isArray(configured) ? configured.map(parseWordmark).filter(wordmark => wordmark !== undefined) : []

export const createWordmarkListFromConfigList = (configured?: Wordmark[] | null): Wordmark[] => configured ?? defaultWordmarkList

export const defaultWordmarkSelection = (list?: Wordmark[] | null): Wordmark => list?.[0] ?? (defaultWordmarkList[0] as Wordmark)

export const searchConfigList = (list: Wordmark[], value?: string): Wordmark | undefined => list.find(wordmark => wordmark.value === value)

type RegionParams = {wordmark?: Wordmark | null; regionEnabledModes?: string[]; siteMode?: SiteMode}

/** Whether the home page is available in the user's region. */
export function isSiteModeEnabledForRegion({wordmark, regionEnabledModes, siteMode}: RegionParams): boolean {
  if (!siteMode) {
    warn('isSiteModeEnabledForRegion: siteMode is missing')
    return true
  }
  if (!wordmark) return false
  if (!siteMode.siteModeEnabled) return true
  const mode = siteMode.mapping?.[wordmark.value]
  return mode !== undefined && Array.isArray(regionEnabledModes) && regionEnabledModes.includes(mode)
}

/** False for a link, unless it names the children's home page: it may lead to a show for adults. */
function suitsKidsMode({type, value}: Wordmark): boolean {
  if (type !== WORDMARK_TYPE_DEEPLINK) return true
  const deeplinkPath = parseNonBranchLink(value) ?? ''
  return getHomeOfLink(parseDeeplinkPath({deeplinkPath, deeplinkConfig: getDeeplinkConfig(deeplinkPath)})) === WORDMARK_HOMEPAGES.HOME_KIDS
}

type VisibilityParams = {wordmarkList: Wordmark[]; hasBrimolaPlus?: boolean; isForKids?: boolean; regionEnabledModes?: string[]; siteMode?: SiteMode}

/** The home pages that the user can select. */
export function filterOnVisibilityWordmarkList({wordmarkList, hasBrimolaPlus, isForKids, regionEnabledModes, siteMode}: VisibilityParams): Wordmark[] {
  const own = hasBrimolaPlus ? VISIBILITY_BRIMOLA_PLUS : VISIBILITY_FREE
  return wordmarkList.filter(
    wordmark =>
      wordmark.value === WORDMARK_HOMEPAGES.HOME ||
      (isSiteModeEnabledForRegion({wordmark, regionEnabledModes, siteMode}) &&
        (wordmark.visibility === VISIBILITY_ALL || wordmark.visibility === own) &&
        (!isForKids || suitsKidsMode(wordmark))),
  )
}

/** The configured logo. Undefined for the built-in one. */
export const getWordmarkImage = (wordmark: Wordmark | null | undefined, hasBrimolaPlus: boolean) => (hasBrimolaPlus ? wordmark?.imagePlus : wordmark?.image)

export const getWordmarkWidth = (wordmark: Wordmark | null | undefined, hasBrimolaPlus: boolean): number =>
  getWordmarkImage(wordmark, hasBrimolaPlus)?.width ?? (hasBrimolaPlus ? WORDMARK_BRIMOLAPLUS_WIDTH : WORDMARK_BRIMOLA_WIDTH)

export const getWordmarkHeight = (wordmark: Wordmark | null | undefined, hasBrimolaPlus: boolean): number =>
  getWordmarkImage(wordmark, hasBrimolaPlus)?.height ?? WORDMARK_DEFAULT_HEIGHT

type LogoLayout = {x: number; width: number}

/** Computes the position and width of each logo. `WordmarkLogo` renders them with exactly these widths. */
export function getWordmarkLayout(wordmarks: Wordmark[], hasBrimolaPlus = false): LogoLayout[] {
  let end = -WORDMARK_GAP
  return wordmarks.map(wordmark => {
    const layout = {x: end + WORDMARK_GAP, width: getWordmarkWidth(wordmark, hasBrimolaPlus)}
    end = layout.x + layout.width
    return layout
  })
}

const getTotalWidth = (layouts: LogoLayout[]): number => {
  const last = layouts.at(-1)
  return last ? last.x + last.width : 0
}

/** Whether the logos and the gaps between them are wider than `limit`. */
export const doesWordmarkWidthExceedLimit = ({limit, hasBrimolaPlus, wordmarks}: {limit: number; hasBrimolaPlus?: boolean; wordmarks: Wordmark[]}) =>
  getTotalWidth(getWordmarkLayout(wordmarks, hasBrimolaPlus)) > limit

/** The scroll offset that centres a logo, or -1 if all logos fit. */
export function centerFocusedTab({index, wordMarkData, widthLimit}: {index: number; wordMarkData: LogoLayout[]; widthLimit: number}): number {
  const focused = wordMarkData[index]
  if (!focused || getTotalWidth(wordMarkData) <= widthLimit) return -1
  return Math.max(0, focused.x - (widthLimit - focused.width) / 2)
}

const APP_MODE_SLUGS: Record<string, string> = {
  [WORDMARK_HOMEPAGES.HOME_KIDS]: 'kids',
  [WORDMARK_HOMEPAGES.HOME_VELMORA]: 'velmora',
  [WORDMARK_HOMEPAGES.DUNMARCH]: 'dunmarch',
}
export const getAppModeSlug = (wordmark?: Wordmark | null): string => APP_MODE_SLUGS[wordmark?.value ?? ''] ?? 'all'

export const notEnabledForRegion = (wordmark: Wordmark, region?: string | null) => trace(`${wordmark.value} not enabled for region ${region}, fallback to home`)

export function getAppModeFromWordmark<Fallback extends AppModeState['mode']>(
  wordmark: Pick<Wordmark, 'value'> | null | undefined,
  fallback: Fallback,
): AppMode | Fallback {
  if (!wordmark) return fallback
  return wordmark.value === WORDMARK_HOMEPAGES.HOME_KIDS ? APP_MODES.KIDS_MODE : APP_MODES.DEFAULT_MODE
}
