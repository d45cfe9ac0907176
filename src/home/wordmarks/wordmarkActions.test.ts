import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {expect, test} from 'vitest'
import {PREVIOUSWORDMARK_KEY, SELECTEDWORDMARK_KEY} from '#/core/storage/keys'
import {clearUser} from '#/data/session/clearUser'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {keyValue} from '#/platform/keyValue/keyValue'
import {rehydrateWordmark, setPersistentWordmark} from './wordmarkActions'
import {defaultWordmarkSelection, type Wordmark} from './wordmarks'

const startApp = () => legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
const stored = async () => (await Promise.all([PREVIOUSWORDMARK_KEY, SELECTEDWORDMARK_KEY].map(key => keyValue.read(key)))).map(text => JSON.parse(text ?? ''))

test('the selected home page and the one before it are stored until the user signs out', async () => {
  const home = defaultWordmarkSelection([])
  const brand: Wordmark = {name: 'Velmora', type: 'filter', value: 'home-velmora', visibility: 'all'}
  const {dispatch} = startApp()
  await dispatch(setPersistentWordmark(home))
  await dispatch(setPersistentWordmark(brand))
  await expect.poll(stored).toEqual([home, brand])

  const restarted = startApp()
  restarted.dispatch({type: 'SET_REGION_MODES', payload: {region: 'DE', regionEnabledModes: ['VELMORA']}})
  await restarted.dispatch(rehydrateWordmark())
  expect(restarted.getState().wordmark).toMatchObject({previousWordmark: home, selectedWordmark: brand})

  await restarted.dispatch(clearUser())
  expect(await stored()).toEqual([null, null])
})
