import type {HtmlNode, ReadHtml} from './contract'

const readNode = (node: Node): HtmlNode[] => {
  if (node instanceof Text) return [{text: node.data}]
  if (!(node instanceof Element)) return []
  return [{tag: node.localName, href: node.getAttribute('href') ?? undefined, children: [...node.childNodes].flatMap(readNode)}]
}

/** `DOMParser` creates an inert document: scripts don't run, and no resources are fetched. */
export const readHtml: ReadHtml = html => [...new DOMParser().parseFromString(html, 'text/html').body.childNodes].flatMap(readNode)
