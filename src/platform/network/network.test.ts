import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import type {NetworkState} from '../devices/contract'
import {devices} from '../devices/devices'
import type {Report} from './contract'
import {fetchWithStallTimeout} from './fetchWithStallTimeout'
import {network} from './network'

type Server = () => Promise<Response>
const responds: Server = async () => Response.json({}, {status: 403})
const fails: Server = () => Promise.reject(new TypeError('Failed to fetch'))
const neverResponds: Server = () => new Promise(() => undefined)
const isLogInPage: Server = async () => new Response('<h1>Welcome to our Wi-Fi</h1>', {headers: {'content-type': 'text/html; charset=utf-8'}})

let servers: Record<string, Server>
let requested: string[]

beforeEach(() => {
  vi.useFakeTimers()
  requested = []
  vi.stubGlobal('fetch', (address: string) => {
    requested.push(address)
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
  ['the internet is reachable when a URL responds', 'wifi', responds, fails, {isConnected: true, isInternetReachable: true}],
  ['the internet is reachable when only one URL fails', 'wifi', fails, responds, {isConnected: true, isInternetReachable: true}],
  ['the internet is reachable when only one URL does not respond', 'wifi', neverResponds, responds, {isConnected: true, isInternetReachable: true}],
  ['the internet is unreachable when all URLs fail', 'cellular', fails, fails, {isConnected: true, isInternetReachable: false}],
  ['the log-in page of a captive portal is not a response of ours', 'wifi', isLogInPage, isLogInPage, {isConnected: true, isInternetReachable: false}],
  ['without a connection the internet is unreachable, not unknown', 'none', responds, responds, {isConnected: false, isInternetReachable: false}],
  ['an unknown connection is reported after a timeout', 'undecided', responds, responds, {isConnected: true, isInternetReachable: null}],
])('%s', async (_title, connection, rest, graphql, expected) => {
  servers = {rest, graphql}
  devices?.network.set({connection})
  const state = network.fetchState()
  await vi.advanceTimersByTimeAsync(3000)
  await expect(state).resolves.toMatchObject(expected)
})

test('reachability is polled with one small request a minute; a change is noticed within seconds', async () => {
  servers = {rest: responds, graphql: responds}
  let latest: Report['isInternetReachable'] = null
  const off = network.onReport(({isInternetReachable}) => {
    latest = isInternetReachable
  })
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect(requested).toEqual(Array(11).fill('rest'))

  // A train's Wi-Fi stays connected, but loses the internet.
  servers = {rest: neverResponds, graphql: neverResponds, search: fails}
  await vi.advanceTimersByTimeAsync(6000)
  await expect(fetchWithStallTimeout('search')).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(latest).toBe(false)

  await vi.advanceTimersByTimeAsync(10 * 60_000)
  servers = {rest: responds, graphql: responds}
  await vi.advanceTimersByTimeAsync(5000)
  expect(latest).toBe(true)
  off()
})
