/*
 * Checks the helpers behind the stats pages and share stickers by comparing their return values,
 * without rendering or network access. The expected total has a comma as its separator, so the
 * tests need a locale that groups thousands that way.
 */
import {expect, test} from 'vitest'
import {base64EncodeSeriesImage, urlEncodeText, urlEncodeTotalNumber} from './stickers'
import {getListenerType, readYearInReview, splitMinutes} from './yearInReview'

// The helpers run while this table is built, so one that throws stops the whole file and not just
// its own case.
test.each([
  ['a title keeps its commas, slashes and percent signs', urlEncodeText('Rock, Pop/100%'), 'Rock%252C%20Pop%252F100%2525'],
  ['a total is grouped and rounded down', urlEncodeTotalNumber(1234.9), '1%252C234'],
  ['no total is 0', urlEncodeTotalNumber(null), '0'],
])('on a sticker %s', (_title, found, expected) => expect(found).toBe(expected))

// The ÿ characters make ordinary Base64 produce slashes here; a plainer URL could pass without the
// replacement being tested.
test('an artwork URL never contains a slash that would split the sticker’s URL', () => {
  const url = 'https://host.example/art/ÿ?ÿ?ÿ>ÿ>.png'
  const encoded = base64EncodeSeriesImage({images: [{url, width: 400}]})
  expect(encoded).toMatch(/^[\w=-]+$/)
  expect(Buffer.from(encoded, 'base64url').toString()).toBe(url)
})

// The limits 500 and 2500 both belong to the loyal listener.
test.each([
  [undefined, 'LAIDBACK LISTENER'],
  [499.9, 'LAIDBACK LISTENER'],
  [500, 'LOYAL LISTENER'],
  [2500, 'LOYAL LISTENER'],
  [2500.5, 'PODCAST POWERHOUSE'],
])('%s minutes make a %s', (minutes, name) => expect(getListenerType(minutes).name).toBe(name))

test('minutes are split into hours, minutes and seconds', () => expect(splitMinutes(125.75)).toEqual({hours: 2, minutes: 5, seconds: 45}))

// Optional chaining turns a null result into undefined, which keeps an outage apart from a genuine
// total of 0.
test.each([
  ['a user without statistics has a year of zeros', {name: 'BadRequest'}, 0],
  ['an outage returns no statistics', {name: 'InternalServerError'}, undefined],
  ['a missing response returns no statistics', null, undefined],
])('%s', (_title, response, minutes) => expect(readYearInReview(response)?.totalMinutesListened).toBe(minutes))
