import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import type {NetworkState} from '../devices/contract'
import {devices} from '../devices/devices'
import type {Report} from './contract'
import {fetchWithStallTimeout} from './fetchWithStallTimeout'
import {network} from './network'

type Server = () => Promise<Response>
const answers: Server = async () => Response.json({}, {status: 403})
const fails: Server = () => Promise.reject(new TypeError('Failed to fetch'))
const isSilent: Server = () => new Promise(() => undefined)
const isLogInPage: Server = async () => new Response('<h1>Welcome to our Wi-Fi</h1>', {headers: {'content-type': 'text/html; charset=utf-8'}})

let servers: Record<string, Server>
let asked: string[]

beforeEach(() => {
  vi.useFakeTimers()
  asked = []
  vi.stubGlobal('fetch', (address: string) => {
    asked.push(address)
    return servers[address]?.()
  })
  network.configure({addresses: ['rest', 'graphql']})
  devices?.network.set({connection: 'wifi'})
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.each<[string, NetworkState['connection'], Server, Server, {isConnected: boolean; isInternetReachable: boolean | null}]>([
  ['an address that answers makes the internet reachable', 'wifi', answers, fails, {isConnected: true, isInternetReachable: true}],
  ['the outage of one address is no loss of the internet', 'wifi', fails, answers, {isConnected: true, isInternetReachable: true}],
  ['nor is its silence', 'wifi', isSilent, answers, {isConnected: true, isInternetReachable: true}],
  ['a connection that leads nowhere is not reachable', 'cellular', fails, fails, {isConnected: true, isInternetReachable: false}],
  ['a hotel’s log-in page is not our server', 'wifi', isLogInPage, isLogInPage, {isConnected: true, isInternetReachable: false}],
  ['without a connection the answer is no, not unknown', 'none', answers, answers, {isConnected: false, isInternetReachable: false}],
  ['an undecided phone is waited for, but not for ever', 'undecided', answers, answers, {isConnected: true, isInternetReachable: null}],
])('%s', async (_promise, connection, rest, graphql, expected) => {
  servers = {rest, graphql}
  devices?.network.set({connection})
  const state = network.fetchState()
  await vi.advanceTimersByTimeAsync(3000)
  await expect(state).resolves.toMatchObject(expected)
})

test('one small request a minute watches over the internet; its loss and its return are noticed within seconds', async () => {
  servers = {rest: answers, graphql: answers}
  let latest: Report['isInternetReachable'] = null
  const off = network.onReport(({isInternetReachable}) => {
    latest = isInternetReachable
  })
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect(asked).toEqual(Array(11).fill('rest'))

  // A train's Wi-Fi stays, but leads nowhere.
  servers = {rest: isSilent, graphql: isSilent, search: fails}
  await vi.advanceTimersByTimeAsync(6000)
  await expect(fetchWithStallTimeout('search')).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(latest).toBe(false)

  await vi.advanceTimersByTimeAsync(10 * 60_000)
  servers = {rest: answers, graphql: answers}
  await vi.advanceTimersByTimeAsync(5000)
  expect(latest).toBe(true)
  off()
})
