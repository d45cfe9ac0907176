import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {expect, test, vi} from 'vitest'
import * as keys from '#/core/storage/keys'
import {fetchBrazeFeatureFlags} from '#/data/featureFlags'
import {type AppDispatch, type RootState, rootReducer} from '#/data/store/rootReducer'
import {keyValue} from '#/platform/keyValue/keyValue'
import {marketing} from '#/platform/marketing/marketing'
import {clearUser} from './clearUser'
import {type CurrentUser, updateCachedUserData} from './currentUser'

const FILLED = 'filled'

/** Sets every field of every slice. */
function fill(state: RootState): RootState {
  const fillSlice = (slice: object) => Object.fromEntries(Object.keys(slice).map(field => [field, FILLED]))
  return Object.fromEntries(Object.entries(state).map(([name, slice]) => [name, fillSlice(slice)])) as unknown as RootState
}

const filledFields = (slice: object) => Object.entries(slice).flatMap(([field, value]) => (value === FILLED ? [field] : []))

test('sign-out resets the store, except for the fields that belong to the device', async () => {
  const start = rootReducer(undefined, {type: '@@START'} as never)
  const store = legacy_createStore(rootReducer, fill(start) as never, applyMiddleware<AppDispatch>(thunk))
  await store.dispatch(clearUser())

  const left = Object.entries(store.getState()).map(([name, slice]) => {
    const fields = filledFields(slice)
    return [name, fields.length === Object.keys(slice).length ? 'everything' : fields.sort().join(' ')]
  })
  expect(Object.fromEntries(left.filter(([, fields]) => fields))).toEqual({
    appMode: 'enabled',
    audioPlayer: 'isRestrictedBattery playerInitialized playerReady spatialAudioEnabled speed',
    carplay: 'alertTemplateDisplayed connected imageSize maximumListItems',
    chromecast: 'client connected',
    config: 'everything',
    customer: 'userAgent',
    downloads: 'enginePaused',
    media: 'hasAttachedToAndroidAuto isAirplay',
    netInfo: 'everything',
    screen: 'everything',
    sort: 'everything',
    startup: 'isSplashComplete oneTrustInitialized showTokenRefreshFailedMessage',
    wordmark: 'region regionEnabledModes',
  })
})

test('sign-out clears the stored keys that belong to neither the device nor a user id', async () => {
  const all = Object.values(keys).filter(key => typeof key === 'string' && key !== '') as string[]
  for (const key of all) await keyValue.write(key, '"filled"')
  await legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk)).dispatch(clearUser())

  const values = await Promise.all(all.map(key => keyValue.read(key)))
  expect(all.filter((_key, index) => values[index] !== '"filled"').sort()).toEqual(
    [
      'DYNAMIC_CONTENT',
      'brimolaCachedUser',
      'castEpisode',
      'castPlace',
      'contentCards',
      'featureFlags',
      'hasSignedIn',
      'mostRecentHistory',
      'mostRecentHistory_kids',
      'previousWordmark',
      'selectedWordmark',
    ].sort(),
  )
})

test('the feature flags of the previous user are not stored for the next one', async () => {
  const {dispatch} = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  const fetchFlags = async (username: string, id: string) => {
    await updateCachedUserData({username} as CurrentUser)
    vi.spyOn(marketing, 'getAllFeatureFlags').mockResolvedValue([{id, enabled: true}])
    await fetchBrazeFeatureFlags()
  }
  await fetchFlags('ann', 'for ann')
  await dispatch(clearUser())
  await fetchFlags('ben', 'for ben')
  await expect.poll(() => keyValue.read(keys.FEATURE_FLAGS_KEY)).toBe('[{"id":"for ben","enabled":true}]')
})
