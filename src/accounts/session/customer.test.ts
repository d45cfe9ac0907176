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
const announced = {fromSubscription: true}

test.each([
  ['an upgrade that the server announces switches it on', true, [free, {...plus, ...announced}], true],
  ['one seen in a fetch does not yet', true, [free, plus], false],
  ['but once the server announces it too', true, [free, plus, {...plus, ...announced}], true],
  ['never on a phone that cannot play it', false, [free, plus, {...plus, ...announced}], false],
  ['the free tier switches it off', true, [free, {...plus, ...announced}, free], false],
])('Dolby Atmos: %s', (_promise, isAtmosCompatible, records, isAtmosEnabled) => {
  vi.spyOn(deviceInfo, 'isAtmosCompatible', 'get').mockReturnValue(isAtmosCompatible)
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  store.dispatch(setAccountSettings({isAsyncComplete: true}))
  for (const record of records) store.dispatch(setCustomer(record))
  expect(store.getState().settings.settings.isAtmosEnabled).toBe(isAtmosEnabled)
})

test('a lost connection says so, unless another one has taken its place', () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const connections: ((failure: object) => void)[] = []
  vi.spyOn(graphqlClient, 'subscribe').mockImplementation((_query, {error}) => {
    connections.push(error)
    return {unsubscribe: () => undefined}
  })
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  const lose = (connection: number) => connections[connection]?.(new Error('Closed'))
  const isFollowed = () => store.getState().customer.subscriber !== null

  for (const user of ['ann', 'ann']) store.dispatch(subscribeToCustomerData({user}))
  lose(0)
  expect(isFollowed()).toBe(true)
  lose(1)
  expect(isFollowed()).toBe(false)
})
