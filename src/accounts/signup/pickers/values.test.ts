import {expect, test} from 'vitest'
import {getDisplayGender, getPhoneNumber, tidyNumber} from './values'

test.each([
  ['typed', '5550100', '5550100', '+15550100'],
  ['from autofill', '(555) 010-0100', '5550100100', '+15550100100'],
  ['with its calling code', '+1 555 0100', '5550100', '+15550100'],
  ['with another calling code', '+49 170 1234', '+491701234', '+491701234'],
  ['in Arabic digits', '٥٥٥٠١٠٠', '5550100', '+15550100'],
  ['without digits', '+', '+', ''],
])('a number %s', (_how, typed, shown, saved) => {
  const number = tidyNumber('1', typed)
  expect([number, getPhoneNumber('1', number)]).toEqual([shown, saved])
})

test.each([
  ['the label under which it was chosen', 'nonBinary', 'Enby'],
  ['the built-in label if the option is gone', 'other', 'Other'],
  ['an empty text if the user prefers not to say', 'noResponse', ''],
  ['the capitalized value if it is unknown', 'agender', 'Agender'],
])('a gender is shown as %s', (_what, gender, shown) => expect(getDisplayGender([{label: 'Enby', value: 'nonBinary'}], gender)).toBe(shown))
