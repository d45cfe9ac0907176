import {errorText, trace} from '#/core/logger/logger'
import {decode} from '#/core/text'
import {isEpisodeExclusive} from '#/data/content/media'
import type {Episode} from '#/data/content/records'
import {getNumberOfLines, getScaledFontSize} from '#/design/measure'
import {textStyles} from '#/design/tokens/textStyles'
import {phone} from '#/platform/phone/phone'
import {getRowContentWidth, getTitleWidth, TITLE_FONT_STYLE} from '../layout'

type MeasuredTitle = {titleTruncated: string; titleActualNumLines: number}
type TitledEpisode = Partial<Episode> & {playListIndex?: string}

/** Width of the plus badge and the gap after it. */
const BADGE_WIDTH = 36

const {fontFamily, fontSize} = textStyles[TITLE_FONT_STYLE] as {fontFamily: string; fontSize: number}

/** Spaces that indent the first line of a title, to make room for the badge. */
async function getLeadingSpaces(): Promise<string> {
  try {
    const {width} = await phone.measureText({text: ' ', width: getRowContentWidth(), fontSize: getScaledFontSize(fontSize), fontFamily})
    return ' '.repeat(Math.ceil(BADGE_WIDTH / (width || 1)))
  } catch (failure) {
    trace('Error in getLeadingSpaces:', {error: errorText(failure)})
    return ''
  }
}

/** The title as rendered in a row, and its number of lines. */
async function getTruncatedTitleAndNumberOfLines({item, isEntitled}: {item: TitledEpisode; isEntitled: boolean}): Promise<MeasuredTitle> {
  const spaces = !isEntitled && isEpisodeExclusive({episode: item}) ? await getLeadingSpaces() : ''
  const titleTruncated = spaces + decode(item.title)
  const lines = await getNumberOfLines({text: titleTruncated, width: getTitleWidth(), fontSize, fontFamily})
  return {titleTruncated, titleActualNumLines: Math.min(Math.max(lines, 1), item.playListIndex ? 2 : 3)}
}

const cache = new WeakMap<TitledEpisode, {cacheKey: string; title: Promise<MeasuredTitle>}>()

/** Cached by episode, font scale and tier, so that loading more pages does not measure all titles again. */
export function measureTitle({item, isEntitled, fontScale}: {item: TitledEpisode; isEntitled: boolean; fontScale: number}): Promise<MeasuredTitle> {
  const cacheKey = `${fontScale} ${isEntitled}`
  const cached = cache.get(item)
  if (cached?.cacheKey === cacheKey) return cached.title
  const title = getTruncatedTitleAndNumberOfLines({item, isEntitled})
  cache.set(item, {cacheKey, title})
  return title
}
