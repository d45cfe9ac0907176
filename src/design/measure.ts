import {errorText, trace} from '#/core/logger/logger'
import {images} from '#/platform/images/images'
import type {TextToMeasure} from '#/platform/phone/contract'
import {phone} from '#/platform/phone/phone'
import {MAX_FONT_SCALE} from './tokens/fonts'
import {type TextStyleName, textStyles} from './tokens/textStyles'

/** Pairs of [largest font scale, average character width relative to the font size]. */
const FONT_SCALE_BREAKPOINTS = {
  ios: [
    [0.882, 0.45],
    [0.941, 0.5],
    [1, 0.55],
    [1.118, 0.65],
    [1.235, 0.7],
    [1.353, 0.75],
    [Number.POSITIVE_INFINITY, 0.8],
  ],
  android: [
    [0.851, 0.475],
    [1, 0.6],
    [1.15, 0.65],
    [1.3, 0.7],
    [1.5, 0.85],
    [1.8, 0.9],
    [Number.POSITIVE_INFINITY, 0.95],
  ],
} as const

/** Average character width relative to the font size. */
const AVERAGE_LETTER = 0.56

const styleOf = (name: TextStyleName): {fontSize?: number; lineHeight?: number} => textStyles[name] ?? {}

const getSizeAdjustmentFactor = (fontScale: number): number => FONT_SCALE_BREAKPOINTS[phone.os].find(([upTo]) => fontScale <= upTo)?.[1] ?? 1

type Excerpt = {fullText?: string; width?: number; numberOfLines?: number; fontScale?: number; fontStyle?: TextStyleName}

/** Truncates at a word boundary. Estimates what fits by the average character width. */
export function truncateByFullWords({fullText = '', width, numberOfLines, fontScale, fontStyle = 'body14'}: Excerpt): string {
  const {fontSize} = styleOf(fontStyle)
  if (!fontSize || !width || !numberOfLines || !fontScale) return fullText
  return shorten(fullText, Math.floor((width / (fontSize * getSizeAdjustmentFactor(fontScale))) * numberOfLines))
}

/** Returns the index to cut `text` at: `limit`, or the start of the word that `limit` would split. */
function findCutIndex(text: string, limit: number): number {
  const wordStart = /\w+$/.exec(text.slice(0, limit))
  const wordRest = /^\w{1,10}/.exec(text.slice(limit))
  if (!wordStart || !wordRest) return limit
  // If the first word is longer than the limit, cut inside it instead of returning nothing.
  return wordStart.index || limit + wordRest[0].length
}

/** Truncates HTML to `limit` characters of text, not counting the tags. */
export function shorten(html: string, limit: number): string {
  if (limit <= 0) return html
  const parts = html.split(/(<[^>]+>)/).map((part, index) => (index % 2 ? part : part.replace(/\s+/g, ' ')))
  const text = parts.filter((_, index) => index % 2 === 0).join('')
  if (text.length <= limit) return parts.join('')

  let remaining = findCutIndex(text, limit)
  let openTagsAfterCut = 0
  let excerpt = ''
  parts.forEach((part, index) => {
    const isText = index % 2 === 0
    if (remaining > 0) {
      excerpt += isText ? part.slice(0, remaining) : part
      if (isText) remaining -= part.length
      if (remaining <= 0) excerpt += '…'
    } else if (part.startsWith('</')) {
      // Keep only the closing tags of elements that were opened before the cut.
      if (openTagsAfterCut === 0) excerpt += part
      else openTagsAfterCut -= 1
    } else if (!isText && !/^<(br|hr|img)\b|\/>$/i.test(part)) {
      openTagsAfterCut += 1
    }
  })
  return excerpt
}

type TextBlock = {fontScale: number; fontStyle: TextStyleName; numberOfLines: number}

export const getTextHeight = ({fontScale, fontStyle, numberOfLines}: TextBlock): number => (styleOf(fontStyle).lineHeight ?? 0) * fontScale * numberOfLines

/** Number of lines for the title of a row or card: with large text, one line would cut off too much. */
export const getTitleLines = (): number => (phone.fontScale() > 1 ? 2 : 1)

/** The font size after scaling, which `measureText` expects. */
export const getScaledFontSize = (fontSize: number): number => fontSize * Math.min(phone.fontScale(), MAX_FONT_SCALE)

export async function getNumberOfLines({text, width, fontSize, fontFamily}: Partial<TextToMeasure>): Promise<number> {
  if (!text || !width || !fontSize || !fontFamily) return 1
  try {
    return (await phone.measureText({text, width, fontSize: getScaledFontSize(fontSize), fontFamily})).lineCount || 1
  } catch (failure) {
    trace('Error in getNumberOfLines:', {error: errorText(failure)})
    return 1
  }
}

/** The height that keeps an image's aspect ratio. Falls back to 5:1, the shape of a banner. */
export async function calculateImageHeight(uri: string, width: number): Promise<number> {
  try {
    const size = await images.getSize(uri)
    return (size.height / size.width) * width || width / 5
  } catch (failure) {
    trace('calculateImageHeight', {error: errorText(failure)})
    return width / 5
  }
}

/** The font scale, reduced if the longest word would not fit on one line. */
export function getScaleOfWholeWords({text, width, fontStyle}: {text: string; width: number; fontStyle: TextStyleName}): number {
  const longest = Math.max(1, ...text.split(/\s+/).map(word => word.length))
  const {fontSize = 1} = styleOf(fontStyle)
  return Math.min(phone.fontScale(), Math.max(1, width / (longest * fontSize * AVERAGE_LETTER)))
}
