export type HtmlText = {text: string}
export type HtmlElement = {tag: string; href?: string; children: HtmlNode[]}
export type HtmlNode = HtmlText | HtmlElement

/** Reads a fragment of HTML as far as text needs it: elements by their small names, and texts without their codes. Comments are left out. */
export type ReadHtml = (html: string) => HtmlNode[]
