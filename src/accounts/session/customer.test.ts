import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {expect, test, vi} from 'vitest'
import {deviceInfo} from '#/core/deviceInfo'
import {graphqlClient} from '#/data/graphql/client'
import {setAccountSettings} from '#/data/settings/settingsStore'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {setCustomer, subscribeToCustomerData} from './customer'

const free = {customer: {entitlement: 'free'}} as const
const plus = {customer: {entitlement: 'brimolaPlus'}} as const
const pushed = {fromSubscription: true}

test.each([
  ['an upgrade pushed by the server enables it', true, [free, {...plus, ...pushed}], true],
  ['an upgrade seen in a fetch does not enable it yet', true, [free, plus], false],
  ['but does once the server pushes it too', true, [free, plus, {...plus, ...pushed}], true],
  ['it is never enabled on a device that cannot play it', false, [free, plus, {...plus, ...pushed}], false],
  ['the free tier disables it', true, [free, {...plus, ...pushed}, free], false],
])('Dolby Atmos: %s', (_title, isAtmosCompatible, records, isAtmosEnabled) => {
  vi.spyOn(deviceInfo, 'isAtmosCompatible', 'get').mockReturnValue(isAtmosCompatible)
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  store.dispatch(setAccountSettings({isAsyncComplete: true}))
  for (const record of records) store.dispatch(setCustomer(record))
  expect(store.getState().settings.settings.isAtmosEnabled).toBe(isAtmosEnabled)
})

test('losing the connection ends the subscription, unless a newer one has replaced it', () => {
  const connections: ((failure: object) => void)[] = []
  vi.spyOn(graphqlClient, 'subscribe').mockImplementation((_query, {error}) => {
    connections.push(error)
    return {unsubscribe: () => undefined}
  })
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  const lose = (connection: number) => connections[connection]?.(new Error('Closed'))
  const isSubscribed = () => store.getState().customer.subscriber !== null

  for (const user of ['ann', 'ann']) store.dispatch(subscribeToCustomerData({user}))
  lose(0)
  expect(isSubscribed()).toBe(true)
  lose(1)
  expect(isSubscribed()).toBe(false)
})
