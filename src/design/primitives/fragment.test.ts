import {expect, test, vi} from 'vitest'
import {type Piece, readFragment} from './fragment'

// Without a browser its reader is missing: the phones' one reads.
vi.mock('#/platform/html/readHtml', () => import('../../platform/html/readHtml.js'))

const write = (pieces: Piece[]): string =>
  pieces.map(piece => (typeof piece === 'string' ? piece : `${piece.tag}(${piece.marker ?? ''}${write(piece.pieces)})`)).join('')

test.each([
  ['plain text is a paragraph', 'Tom &amp; Jo', 'p(Tom & Jo)'],
  ['paragraphs that say nothing are left out', '<p>One</p> <p> </p><p><br></p>\n<p>Two</p>', 'p(One)p(Two)'],
  ['white space between the lines of the source is not text', '<p>\n  One\n  <b> two</b> three</p>', 'p(One b(two) three)'],
  ['items are marked by the kind of their list', '<ul><li>a</li></ul><ol><li>a</li><li>b</li></ol>', 'ul(li(• a))ol(li(1. a)li(2. b))'],
  ['what is not text never becomes text', '<p>A<script>alert(1)</script><style>p{}</style><!-- note --></p>', 'p(A)'],
])('%s', (_promise, html, expected) => expect(write(readFragment(html))).toBe(expected))
