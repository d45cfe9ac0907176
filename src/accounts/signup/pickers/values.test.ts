import {expect, test} from 'vitest'
import {getDisplayGender, getPhoneNumber, tidyNumber} from './values'

test.each([
  ['typed', '5550100', '5550100', '+15550100'],
  ['as a phone fills it in', '(555) 010-0100', '5550100100', '+15550100100'],
  ['with its country', '+1 555 0100', '5550100', '+15550100'],
  ['with another country', '+49 170 1234', '+491701234', '+491701234'],
  ['in Arabic digits', '٥٥٥٠١٠٠', '5550100', '+15550100'],
  ['not begun', '+', '+', ''],
])('a number %s', (_how, typed, shown, kept) => {
  const number = tidyNumber('1', typed)
  expect([number, getPhoneNumber('1', number)]).toEqual([shown, kept])
})

test.each([
  ['the words in which it was chosen', 'nonBinary', 'Enby'],
  ['those of an earlier choice that is offered no more', 'other', 'Other'],
  ['nothing for a listener who would rather not say', 'noResponse', ''],
  ['what another service has written', 'agender', 'Agender'],
])('a gender shows as %s', (_what, gender, shown) => expect(getDisplayGender([{label: 'Enby', value: 'nonBinary'}], gender)).toBe(shown))
