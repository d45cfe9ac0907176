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
const start = () => logInWith('google', {client_id: 'local'}).then(answer => answer.token, String)

test('an account counts only when the provider’s own window posts it', async () => {
  const answer = start()
  post({...account, token: 'from another window'}, {})
  post({...account, token: 'from a page the window went on to'}, login, 'http://elsewhere')
  post(account)
  expect(await answer).toBe('signed')
})

test.each([
  ['its page says so', () => post({error: 'cancelled'}), 'Error: The log-in was cancelled'],
  ['its window is closed', () => login.close(), 'Error: The log-in was cancelled'],
  ['its page has failed', () => post({error: 'failed'}), 'Error: The log-in failed'],
])('a log-in ends without an account when %s', async (_, end, message) => {
  const answer = start()
  end()
  expect(await answer).toBe(message)
})

test('a blocked window is a failure, and an answer that comes while the window closes still counts', async () => {
  page.open = () => null
  expect(await start()).toBe('Error: The browser has blocked the log-in window')
  page.open = () => login
  const answer = start()
  login.close()
  setTimeout(() => post(account), 350)
  expect(await answer).toBe('signed')
})
