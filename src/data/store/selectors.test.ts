import {expect, test} from 'vitest'
import type {Episode} from '#/data/content/records'
import {getProgress} from './selectors'
import {initialEpisodeListViewState} from './slices/episodeList'
import {initialState} from './slices/listeningHistory'

const played = (percentageCompleted: number, hour: string): Episode => ({
  id: 'e',
  listeningHistory: {items: [{percentageCompleted, updatedAt: `2024-01-01T${hour}:00:00Z`}]},
})

test.each<[title: string, Episode, {unfinished?: Episode; here?: Episode}, percentage: number]>([
  ['an episode with progress', played(10, '08'), {}, 10],
  ['an episode from a row that is the same for all users', {id: 'e'}, {unfinished: played(40, '09')}, 40],
  ['an episode that was played on another device since', played(10, '08'), {unfinished: played(40, '09')}, 40],
  ['an episode that was played on this device since', played(10, '08'), {unfinished: played(40, '09'), here: played(70, '10')}, 70],
  ['an episode that was never played', {id: 'e'}, {}, 0],
])('returns the newest progress of %s', (_title, episode, {unfinished, here}, percentage) => {
  const state = {
    episodeList: {...initialEpisodeListViewState, episodes: {...(here && {e: here})}},
    listeningHistory: {...initialState, continueListeningEpisodes: unfinished ? [unfinished] : []},
  }
  expect(getProgress(state, episode)).toBe(percentage)
})
