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

/** The badge of the plus tier and the gap after it, in points. */
const BADGE_ROOM = 36

const {fontFamily, fontSize} = textStyles[TITLE_FONT_STYLE] as {fontFamily: string; fontSize: number}

/** Blanks that keep the start of a title clear for the badge. */
async function getLeadingSpaces(): Promise<string> {
  try {
    const {width} = await phone.measureText({text: ' ', width: getRowContentWidth(), fontSize: getScaledFontSize(fontSize), fontFamily})
    return ' '.repeat(Math.ceil(BADGE_ROOM / (width || 1)))
  } catch (failure) {
    trace('Error in getLeadingSpaces:', {error: errorText(failure)})
    return ''
  }
}

/** The title as a row draws it, and how many lines it takes there. */
async function getTruncatedTitleAndNumberOfLines({item, isEntitled}: {item: TitledEpisode; isEntitled: boolean}): Promise<MeasuredTitle> {
  const spaces = !isEntitled && isEpisodeExclusive({episode: item}) ? await getLeadingSpaces() : ''
  const titleTruncated = spaces + decode(item.title)
  const lines = await getNumberOfLines({text: titleTruncated, width: getTitleWidth(), fontSize, fontFamily})
  return {titleTruncated, titleActualNumLines: Math.min(Math.max(lines, 1), item.playListIndex ? 2 : 3)}
}

const measured = new WeakMap<TitledEpisode, {look: string; title: Promise<MeasuredTitle>}>()

/** Each record is measured once for a font scale and a tier, so that a further page costs as much as the first one. */
export function measureTitle({item, isEntitled, fontScale}: {item: TitledEpisode; isEntitled: boolean; fontScale: number}): Promise<MeasuredTitle> {
  const look = `${fontScale} ${isEntitled}`
  const known = measured.get(item)
  if (known?.look === look) return known.title
  const title = getTruncatedTitleAndNumberOfLines({item, isEntitled})
  measured.set(item, {look, title})
  return title
}
