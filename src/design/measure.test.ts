import {expect, test} from 'vitest'
import {truncateByFullWords} from './measure'

// On Android a character of "body14" is 8.4 points wide on average: a line of 84 points holds ten.
const excerpt = (fullText: string) => truncateByFullWords({fullText, width: 84.1, numberOfLines: 1, fontScale: 1})

test.each([
  ['returns text that fits, with white space collapsed', 'Ten \n chars', 'Ten chars'],
  ['drops a word that does not fit completely', 'Listen every day', 'Listen …'],
  ['keeps the last word when the limit falls between words', 'Listening, every day', 'Listening,…'],
  ['cuts a first word that is too long a little after the limit', 'Incomprehensibilities', 'Incomprehensibilitie…'],
  ['does not count HTML tags, and closes them', '<p><b>Listen</b> every <i>day</i></p>', '<p><b>Listen</b> …</p>'],
])('%s', (_title, text, expected) => expect(excerpt(text)).toBe(expected))
