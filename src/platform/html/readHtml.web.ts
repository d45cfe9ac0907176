import type {HtmlNode, ReadHtml} from './contract'

const readNode = (node: Node): HtmlNode[] => {
  if (node instanceof Text) return [{text: node.data}]
  if (!(node instanceof Element)) return []
  return [{tag: node.localName, href: node.getAttribute('href') ?? undefined, children: [...node.childNodes].flatMap(readNode)}]
}

/** The browser's own reader makes a document that is never shown: its scripts do not run, and nothing that it names is fetched. */
export const readHtml: ReadHtml = html => [...new DOMParser().parseFromString(html, 'text/html').body.childNodes].flatMap(readNode)
