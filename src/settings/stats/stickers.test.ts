import {expect, test} from 'vitest'
import {base64EncodeSeriesImage, urlEncodeText, urlEncodeTotalNumber} from './stickers'
import {getListenerType, readYearInReview, splitMinutes} from './yearInReview'

test.each([
  ['a title keeps its commas, slashes and percent signs', urlEncodeText('Rock, Pop/100%'), 'Rock%252C%20Pop%252F100%2525'],
  ['a total is grouped, and begun minutes do not count', urlEncodeTotalNumber(1234.9), '1%252C234'],
  ['nothing heard is 0', urlEncodeTotalNumber(null), '0'],
])('on a sticker %s', (_promise, found, expected) => expect(found).toBe(expected))

test('an artwork’s address never splits the sticker’s', () => {
  const url = 'https://host.example/art/ÿ?ÿ?ÿ>ÿ>.png'
  const encoded = base64EncodeSeriesImage({images: [{url, width: 400}]})
  expect(encoded).toMatch(/^[\w=-]+$/)
  expect(Buffer.from(encoded, 'base64url').toString()).toBe(url)
})

test.each([
  [undefined, 'LAIDBACK LISTENER'],
  [499.9, 'LAIDBACK LISTENER'],
  [500, 'LOYAL LISTENER'],
  [2500, 'LOYAL LISTENER'],
  [2500.5, 'PODCAST POWERHOUSE'],
])('%s minutes make a %s', (minutes, name) => expect(getListenerType(minutes).name).toBe(name))

test('minutes read as hours, minutes and seconds', () => expect(splitMinutes(125.75)).toEqual({hours: 2, minutes: 5, seconds: 45}))

test.each([
  ['a listener without figures has a year of zeros', {name: 'BadRequest'}, 0],
  ['a service out of order says nothing of the year', {name: 'InternalServerError'}, undefined],
  ['no answer does not either', null, undefined],
])('%s', (_promise, answer, minutes) => expect(readYearInReview(answer)?.totalMinutesListened).toBe(minutes))
