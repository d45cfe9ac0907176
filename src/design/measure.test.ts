import {expect, test} from 'vitest'
import {truncateByFullWords} from './measure'

// On Android a character of "body14" is 8.4 points wide on average: a line of 84 points holds ten.
const excerpt = (fullText: string) => truncateByFullWords({fullText, width: 84.1, numberOfLines: 1, fontScale: 1})

test.each([
  ['a text that fits stays whole, on one line', 'Ten \n chars', 'Ten chars'],
  ['a cut word is left out', 'Listen every day', 'Listen …'],
  ['a text cut between words keeps the last one', 'Listening, every day', 'Listening,…'],
  ['a first word that is too long runs on a little', 'Incomprehensibilities', 'Incomprehensibilitie…'],
  ['tags take no room and are closed again', '<p><b>Listen</b> every <i>day</i></p>', '<p><b>Listen</b> …</p>'],
])('%s', (_promise, text, expected) => expect(excerpt(text)).toBe(expected))
