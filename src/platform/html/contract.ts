export type HtmlText = {text: string}
export type HtmlElement = {tag: string; href?: string; children: HtmlNode[]}
export type HtmlNode = HtmlText | HtmlElement

/** Parses an HTML fragment: lower-case tag names, links, and text with decoded entities. Skips comments. */
export type ReadHtml = (html: string) => HtmlNode[]
