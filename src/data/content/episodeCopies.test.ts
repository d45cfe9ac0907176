import {expect, test} from 'vitest'
import {deduplicateByKey, filterDuplicateEpisodes, filterScrubbedEpisodes} from './episodeCopies'
import type {Episode} from './records'

const ids = (episodes: {id: string}[]) => episodes.map(({id}) => id).join(' ')
const played = (id: string, percentageCompleted: number, updatedAt?: string): Episode => ({
  id,
  seriesID: '7',
  listeningHistory: {items: [{percentageCompleted, updatedAt}]},
})

test('of several copies of an episode, the one with the newest progress is kept', () => {
  const copies = [played('x', 10, '2024-01-01'), null, played('y', 5), played('x', 30, '2024-01-02'), {id: 'x'}, played('x', 20, '2024-01-01')]
  expect(filterDuplicateEpisodes(copies).map(({id, listeningHistory}) => [id, listeningHistory?.items?.[0]?.percentageCompleted])).toEqual([
    ['x', 30],
    ['y', 5],
  ])
  const {scrubbedEpisodes, scrubbedCompletedEpisodes} = filterScrubbedEpisodes({
    episodes: [...copies, {id: 'z', seriesID: '8'}],
    completedEpisodes: [played('y', 96), {id: 'z', seriesID: '8'}, played('x', 95), played('y', 95)],
    seriesID: '7',
  })
  expect([ids(scrubbedEpisodes), ids(scrubbedCompletedEpisodes)]).toEqual(['x y', 'y x'])
})

test('of several items with a key the last one is kept, and whole numbers come first', () => {
  const items = ['b1', '91', '21', 'b2'].map(text => ({key: text.slice(0, -1), text}))
  expect(deduplicateByKey(items, ({key}) => key).map(({text}) => text)).toEqual(['21', '91', 'b2'])
})
