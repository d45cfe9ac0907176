import {beforeEach, expect, test, vi} from 'vitest'
import {services} from '../services'
import {logInWith} from './loginWindow.web'

const account = {token: 'signed', name: 'Nora Newcomer', email: 'nora@example.com'}
const provider = 'http://accounts'

let page: EventTarget & {open(): unknown}
let login: {closed: boolean; close(): void}

beforeEach(() => {
  login = {closed: false, close: () => Object.assign(login, {closed: true})}
  page = Object.assign(new EventTarget(), {open: () => login as unknown})
  vi.stubGlobal('window', page)
  services.configure({url: provider})
})

const post = (data: unknown, source: unknown = login, origin = provider) => page.dispatchEvent(Object.assign(new Event('message'), {data, source, origin}))
const start = () => logInWith('google', {client_id: 'local'}).then(({token}) => token, String)

test('an account is only accepted from the provider’s own window', async () => {
  const result = start()
  post({...account, token: 'from another window'}, {})
  post({...account, token: 'from a page the window went on to'}, login, 'http://elsewhere')
  post(account)
  expect(await result).toBe('signed')
})

test.each([
  ['the user cancels it on the page', () => post({error: 'cancelled'}), 'Error: The log-in was cancelled'],
  ['the user closes the window', () => login.close(), 'Error: The log-in was cancelled'],
  ['the page reports an error', () => post({error: 'failed'}), 'Error: The log-in failed'],
])('a log-in ends without an account when %s', async (_, end, message) => {
  const result = start()
  end()
  expect(await result).toBe(message)
})

test('a blocked pop-up is an error, and an account that arrives while the window closes is accepted', async () => {
  page.open = () => null
  expect(await start()).toBe('Error: The browser has blocked the log-in window')
  page.open = () => login
  const result = start()
  login.close()
  setTimeout(() => post(account), 350)
  expect(await result).toBe('signed')
})
