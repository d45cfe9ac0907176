import {expect, test} from 'vitest'
import {decode, htmlToLine, htmlToText, parseName} from './text'

test.each([
  [htmlToText, '<p>Bread &amp; <b>Roses</b>&nbsp;&unknown;</p>', 'Bread & Roses &unknown;'],
  [htmlToText, 'Tom & Ann&#8217;s &amp;nbsp;', 'Tom & Ann’s &nbsp;'],
  [htmlToText, '&lt;b&gt; is a tag', '<b> is a tag'],
  [htmlToLine, '<p>Street noise.</p><p>Luca<br/>Ferrante</p>', 'Street noise. Luca Ferrante'],
  [decode, 'Tom &amp;amp; Ann&#8217;s &#x1F3A7; &nbsp; &#x110000;', 'Tom &amp; Ann’s 🎧 &nbsp; &#x110000;'],
])('%o converts %s', (convert, markup, text) => expect(convert(markup)).toBe(text))

test.each([
  ['', {first: null, last: null}],
  ['Nora', {first: 'Nora', last: ''}],
  ['Nora van Dyk', {first: 'Nora', last: 'van'}],
])('the name "%s"', (name, parts) => expect(parseName(name)).toEqual(parts))
