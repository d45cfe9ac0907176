import {afterEach, expect, test, vi} from 'vitest'
import type {NetworkState} from '../devices/contract'
import {devices} from '../devices/devices'
import {network} from './network'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.each<[string, NetworkState['connection'], boolean, {isConnected: boolean; isInternetReachable: boolean | null}]>([
  ['an address that answers makes the internet reachable', 'wifi', true, {isConnected: true, isInternetReachable: true}],
  ['a connection that leads nowhere is not reachable', 'cellular', false, {isConnected: true, isInternetReachable: false}],
  ['without a connection the answer is no, not unknown', 'none', true, {isConnected: false, isInternetReachable: false}],
  ['an undecided phone is waited for, but not for ever', 'undecided', true, {isConnected: true, isInternetReachable: null}],
])('%s', async (_promise, connection, answers, expected) => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', async () => {
    if (!answers) throw new TypeError('Failed to fetch')
    return new Response()
  })
  network.configure({reachabilityUrl: 'http://reach.me'})
  devices?.network.set({connection})
  const state = network.fetchState()
  await vi.advanceTimersByTimeAsync(3000)
  await expect(state).resolves.toMatchObject(expected)
})
