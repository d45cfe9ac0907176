import {expect, test} from 'vitest'
import {readHighlights} from './suggestions'

const write = (value?: string) =>
  readHighlights({query: 'plain', _highlightResult: {query: {value}}})
    .map(({text, isMatch}) => (isMatch ? text.toUpperCase() : text))
    .join('|')

test.each([
  ['matched words stand out', 'sleep <mark>sto</mark>ries', 'sleep |STO|ries'],
  ['neighbours are one run', '<mark>true</mark> <mark>crime</mark> now', 'TRUE CRIME| now'],
  ['what somebody once typed stays text', '<mark>a</mark> <img src=x onerror=alert(1)> &amp; b', 'A| <img src=x onerror=alert(1)> & b'],
  ['without a match the text is plain', undefined, 'plain'],
])('%s', (_promise, value, expected) => expect(write(value)).toBe(expected))
