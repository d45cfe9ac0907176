import {errorText, warn} from '#/core/logger/logger'

const XML_ENTITIES: Record<string, string> = {amp: '&', apos: "'", gt: '>', lt: '<', quot: '"'}

/** Decodes the XML entities and character references of a text. */
export const decode = (text?: string | null): string =>
  (text || '').replace(/&(?:#x([\da-f]+)|#(\d+)|(amp|apos|gt|lt|quot));/gi, (match, hex?: string, decimal?: string, name?: string) => {
    if (name) return XML_ENTITIES[name] ?? match
    const codePoint = hex ? Number.parseInt(hex, 16) : Number(decimal)
    return codePoint <= 0x10ffff ? String.fromCodePoint(codePoint) : match
  })

/** Converts HTML to plain text. Removes tags before decoding entities, so that an escaped tag stays in the text. */
export const htmlToText = (text = ''): string => decode(text.replace(/<[^>]+>/g, '').replace(/&nbsp;/g, ' '))

/** Like `htmlToText`, but with a space for each line break, so that the words of two paragraphs don't run together. */
export const htmlToLine = (text = ''): string => htmlToText(text.replace(/<(\/p|\/li|br)\b/gi, ' $&')).trim()

export const removeSpaces = (text?: string | null): string => (text || '').replace(/\s/g, '')

export const capitalize = (text = ''): string => text.charAt(0).toUpperCase() + text.slice(1)

/** First and second word of a full name; later words are dropped. */
export function parseName(fullName = ''): {first: string | null; last: string | null} {
  try {
    if (fullName === '') return {first: null, last: null}
    const [first = '', last = ''] = fullName.split(' ')
    return {first: first.trim(), last: last.trim()}
  } catch (failure) {
    warn('parseName', {error: errorText(failure)})
    return {first: null, last: null}
  }
}
