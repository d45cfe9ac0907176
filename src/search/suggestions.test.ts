import {expect, test} from 'vitest'
import {readHighlights} from './suggestions'

const toText = (value?: string) =>
  readHighlights({query: 'plain', _highlightResult: {query: {value}}})
    .map(({text, isMatch}) => (isMatch ? text.toUpperCase() : text))
    .join('|')

test.each([
  ['matches are marked', 'sleep <mark>sto</mark>ries', 'sleep |STO|ries'],
  ['adjacent matches are joined', '<mark>true</mark> <mark>crime</mark> now', 'TRUE CRIME| now'],
  ['HTML in a suggestion stays text', '<mark>a</mark> <img src=x onerror=alert(1)> &amp; b', 'A| <img src=x onerror=alert(1)> & b'],
  ['without highlights the query is returned', undefined, 'plain'],
])('%s', (_title, value, expected) => expect(toText(value)).toBe(expected))
