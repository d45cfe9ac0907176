import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {expect, test, vi} from 'vitest'
import {deviceInfo} from '#/core/deviceInfo'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {setCustomer} from './customer'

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
  for (const record of records) store.dispatch(setCustomer(record))
  expect(store.getState().settings.settings.isAtmosEnabled).toBe(isAtmosEnabled)
})
