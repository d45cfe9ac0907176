import {parseDocument} from 'htmlparser2'
import type {HtmlNode, ReadHtml} from './contract'

type Node = ReturnType<typeof parseDocument>['children'][number]

const readNode = (node: Node): HtmlNode[] => {
  if (node.type === 'text') return [{text: node.data}]
  if (!('attribs' in node)) return []
  return [{tag: node.name, href: node.attribs.href, children: node.children.flatMap(readNode)}]
}

export const readHtml: ReadHtml = html => parseDocument(html).children.flatMap(readNode)
