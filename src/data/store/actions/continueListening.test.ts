import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {afterEach, expect, test, vi} from 'vitest'
import {type AppDispatch, rootReducer} from '../rootReducer'
import {fetchAndSetContinueListeningEpisodes} from './continueListening'

/** The server has eight episodes, the first of them complete. It responds to the small and the full query after the given delays in milliseconds. */
function fakeServer(small: number, full: number) {
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {variables} = JSON.parse(body)
    await new Promise(resolve => setTimeout(resolve, variables.limit === 5 ? small : full))
    const episodes = Array.from({length: 8}, (_, id) => ({id: `${id}`, listeningHistory: {items: [{percentageCompleted: id === 0 ? 96 : 10}]}}))
    return Response.json({data: {getContinueListeningCollectionData: {items: episodes.slice(0, variables.limit)}}})
  })
}
afterEach(() => {
  vi.unstubAllGlobals()
})

test.each([
  ['the first episodes show until the full list has loaded', 0, 30, [4, 7]],
  ['the first episodes do not replace the full list', 30, 0, [7]],
])('%s', async (_title, small, full, expectedLengths) => {
  fakeServer(small, full)
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  const lengths: number[] = []
  store.subscribe(() => lengths.push(store.getState().listeningHistory.continueListeningEpisodes.length))
  await store.dispatch(fetchAndSetContinueListeningEpisodes())
  await expect.poll(() => lengths).toEqual(expectedLengths)
})
