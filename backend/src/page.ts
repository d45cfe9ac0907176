/*
 * Wraps a title and a piece of HTML into a complete styled page and sends it with status 200, for
 * services that show something to a person in a browser.
 */
import {escapeMarkup} from './artwork/lettering.ts'
import type {Call} from './http.ts'

/**
 * The three parts are inserted as they stand; only the title is escaped by `sendPage`. A script
 * must not contain its own closing tag, which would end it early.
 */
type Content = {body: string; head?: string; script?: string}

/** Sends a small HTML page. The caller must escape untrusted values in `body` and `head`. */
export function sendPage(call: Call, title: string, {body, head = '', script = ''}: Content): void {
  const text = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeMarkup(title)}</title>
${head}
<style>
  body {margin: 0; min-height: 100vh; display: grid; place-content: center; gap: 14px; padding: 32px; box-sizing: border-box;
    background: #0F2D31; color: #FAFAF9; font: 16px/1.5 Roboto, system-ui, sans-serif}
  h1 {margin: 0; font-size: 28px; line-height: 1.2}
  p {margin: 0; color: #B9D3D4; max-width: 42ch}
  a {color: #63CDC7}
  img {border-radius: 8px}
  .button {display: inline-block; padding: 12px 24px; border-radius: 24px; background: #63CDC7; color: #0F2D31; font-weight: 600; text-decoration: none}
  button {font: inherit; color: inherit; text-align: left; padding: 14px 18px; border: 1px solid #1B7887; border-radius: 8px; background: #005A69; cursor: pointer}
  button:hover, button:focus-visible {background: #1B7887}
  small {display: block; color: #B9D3D4}
  dl {display: grid; grid-template-columns: auto 1fr; gap: 6px 18px; margin: 0}
  dt {color: #B9D3D4}
  dd {margin: 0; overflow-wrap: anywhere}
</style>
<h1>${escapeMarkup(title)}</h1>
${body}
${script && `<script>${script}</script>`}
</html>`
  // The length counts bytes, not characters: "ñ" takes two in UTF-8, and a smaller number would
  // cut off the page. A HEAD request gets the same headers without the text.
  call.response.writeHead(200, {'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store', 'content-length': Buffer.byteLength(text)})
  call.response.end(call.method === 'HEAD' ? undefined : text)
}
