import {expect, test, vi} from 'vitest'
import {type Piece, readFragment} from './fragment'

// The browser's parser needs a DOM, so test with the one for phones.
vi.mock('#/platform/html/readHtml', () => import('../../platform/html/readHtml.js'))

const toText = (pieces: Piece[]): string =>
  pieces.map(piece => (typeof piece === 'string' ? piece : `${piece.tag}(${piece.marker ?? ''}${toText(piece.pieces)})`)).join('')

test.each([
  ['plain text becomes a paragraph', 'Tom &amp; Jo', 'p(Tom & Jo)'],
  ['empty paragraphs are removed', '<p>One</p> <p> </p><p><br></p>\n<p>Two</p>', 'p(One)p(Two)'],
  ['white space is collapsed', '<p>\n  One\n  <b> two</b> three</p>', 'p(One b(two) three)'],
  ['list items get bullets or numbers', '<ul><li>a</li></ul><ol><li>a</li><li>b</li></ol>', 'ul(li(• a))ol(li(1. a)li(2. b))'],
  ['scripts, styles and comments are removed', '<p>A<script>alert(1)</script><style>p{}</style><!-- note --></p>', 'p(A)'],
])('%s', (_title, html, expected) => expect(toText(readFragment(html))).toBe(expected))
