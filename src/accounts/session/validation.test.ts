import {expect, test, vi} from 'vitest'
import {maskEmail} from './lastLogin'
import {stripName, validateInputs} from './validation'

test.each([
  ['a sign-in accepts the short passwords of old accounts', {email: 'ann@example.com', password: 'short'}, []],
  ['a sign-up requires 8 characters', {email: 'ann@example.com', password: '1234567', isSignUp: true}, ['password']],
  ['8 characters are enough here: the server checks the rest', {password: '12345678', isSignUp: true}, []],
  ['every wrong field is reported', {email: 'ann@example', password: ''}, ['email', 'password']],
  ['a field that is not on the screen is not validated', {email: 'ann@example.com'}, []],
])('%s', (_title, inputs, expectedErrors) => {
  const report = vi.fn()
  const isValid = validateInputs({...inputs, handleEmailError: () => report('email'), handlePasswordError: () => report('password')})
  expect(report.mock.calls.flat()).toEqual(expectedErrors)
  expect(isValid).toBe(expectedErrors.length === 0)
})

test.each([
  ['  Anna 🎧', 'Anna '],
  ['Zoë 👩🏽‍🎤🇩🇪1️⃣', 'Zoë 1'],
  ['Siobhán O’Brien–Smith', 'Siobhán O’Brien–Smith'],
  ['さくら', 'さくら'],
])('the name "%s" becomes "%s"', (typed, name) => expect(stripName(typed)).toBe(name))

test.each([
  ['annabel@example.com', 'a*****l@example.com'],
  ['ann@example.com', '*****@example.com'],
  ['not an address', 'not an address'],
])('%s shows as %s', (email, shown) => expect(maskEmail(email)).toBe(shown))
