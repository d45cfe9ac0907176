import {expect, test} from 'vitest'
import type {Episode} from '#/data/content/records'
import {getProgress} from './selectors'
import {initialEpisodeListViewState} from './slices/episodeList'
import {initialState} from './slices/listeningHistory'

const heard = (percentageCompleted: number, hour: string): Episode => ({
  id: 'e',
  listeningHistory: {items: [{percentageCompleted, updatedAt: `2024-01-01T${hour}:00:00Z`}]},
})

test.each<[card: string, Episode, {unfinished?: Episode; here?: Episode}, percentage: number]>([
  ['a card that knows the listener', heard(10, '08'), {}, 10],
  ['a card of a row that is the same for everybody', {id: 'e'}, {unfinished: heard(40, '09')}, 40],
  ['a card that came before another device went on', heard(10, '08'), {unfinished: heard(40, '09')}, 40],
  ['a card of what was heard here since', heard(10, '08'), {unfinished: heard(40, '09'), here: heard(70, '10')}, 70],
  ['a card of what nobody has begun', {id: 'e'}, {}, 0],
])('%s tells the newest progress', (_card, episode, {unfinished, here}, percentage) => {
  const state = {
    episodeList: {...initialEpisodeListViewState, episodes: {...(here && {e: here})}},
    listeningHistory: {...initialState, continueListeningEpisodes: unfinished ? [unfinished] : []},
  }
  expect(getProgress(state, episode)).toBe(percentage)
})
