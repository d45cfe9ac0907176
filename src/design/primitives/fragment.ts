import type {HtmlNode} from '#/platform/html/contract'
import {readHtml} from '#/platform/html/readHtml'

export type Piece = string | {tag: string; href?: string; marker?: string; pieces: Piece[]}

const NEVER_TEXT = new Set(['script', 'style', 'head', 'title', 'template', 'noscript', 'iframe', 'object', 'svg', 'math', 'select', 'textarea'])
const BLOCKS = new Set([
  'p',
  'div',
  'section',
  'article',
  'header',
  'footer',
  'blockquote',
  'pre',
  'ul',
  'ol',
  'li',
  'table',
  'tr',
  'h1',
  'h2',
  'h3',
  'h4',
  'h5',
  'h6',
])

/** Wraps plain text in a paragraph, and removes the empty paragraphs that editors leave behind. */
const tidy = (html: string) => (html.startsWith('<') ? html : `<p>${html}</p>`).replace(/<p>\s*<\/p>/g, '').replace(/<p>\s*<br>\s*<\/p>/g, '')

/** Parses a fragment of HTML into text and elements for React Native. It is never rendered as HTML. */
export function readFragment(html: string): Piece[] {
  // Like a browser, skip white space at the start of a line and after other white space.
  let isAfterSpace = true

  const readText = (data: string) => {
    const collapsed = data.replace(/[ \t\r\n\f]+/g, ' ')
    const text = isAfterSpace && collapsed.startsWith(' ') ? collapsed.slice(1) : collapsed
    if (text) isAfterSpace = text.endsWith(' ')
    return text
  }

  const readAll = (nodes: HtmlNode[], list?: 'ul' | 'ol'): Piece[] => {
    let number = 0
    return nodes.flatMap((node): Piece[] => {
      if ('text' in node) return [readText(node.text)].filter(Boolean)
      const {tag, href, children} = node
      if (NEVER_TEXT.has(tag)) return []
      const isBlock = BLOCKS.has(tag)
      if (isBlock || tag === 'br') isAfterSpace = true
      if (tag === 'br') return ['\n']
      const pieces = readAll(children, tag === 'ul' || tag === 'ol' ? tag : undefined)
      if (isBlock) isAfterSpace = true
      if (tag === 'li') number += 1
      return [{tag, pieces, ...(tag === 'a' && {href}), ...(tag === 'li' && {marker: list === 'ol' ? `${number}. ` : '• '})}]
    })
  }

  return readAll(readHtml(tidy(html)))
}
