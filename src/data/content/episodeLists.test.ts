import {describe, expect, test} from 'vitest'
import {
  deduplicateByKey,
  FILTER,
  filterBy,
  filterDuplicateEpisodes,
  filterScrubbedEpisodes,
  getFilteredEpisodes,
  getInitialSortFilter,
  SORT,
  sortEpisodes,
} from './episodeLists'
import type {DownloadedEpisodeItem, Episode} from './records'

const ids = (episodes: {id: string}[]) => episodes.map(({id}) => id).join(' ')

describe('sorting', () => {
  const episodes = () => [
    {id: 'b', releaseDate: '2024-02-01', episodeNumber: 2},
    {id: 'c', releaseDate: '2024-02-01', episodeNumber: 3},
    {id: 'a', releaseDate: '2024-01-01', episodeNumber: 1},
  ]
  test.each([
    ['a serialized show starts with its first episode', {isSerialized: true}, 'a b c'],
    ['any other show starts with the newest, and equal dates keep their order', {}, 'b c a'],
    ["the user's choice overrides the default", {isSerialized: true, sortBy: 'SortNew'}, 'b c a'],
    ['the direction applies to the second key too', {secondarySortKeyFunction: (episode: Partial<Episode>) => episode.episodeNumber}, 'c b a'],
  ])('%s', (_title, options, order) => {
    expect(ids(sortEpisodes({episodes: episodes(), ...options}))).toBe(order)
  })

  test('each show has its own choice', () => {
    const settings = {'7': {[SORT]: 'SortNew', [FILTER]: 'FilterUnplayed'}}
    expect(getInitialSortFilter('7', settings, true)).toEqual(settings)
    expect(getInitialSortFilter('8', settings, true)).toEqual({'8': {[SORT]: 'SortOld', [FILTER]: 'FilterAll'}})
  })
})

describe('filters', () => {
  const played = (id: string, percentageCompleted: number, updatedAt?: string): Episode => ({
    id,
    seriesID: '7',
    listeningHistory: {items: [{percentageCompleted, updatedAt}]},
  })
  const episodes: Episode[] = [{id: 'new', seriesID: '7'}, played('begun', 10), played('done', 96), played('doneHere', 20)]
  const download = (id: string, seriesID: string, seasonID: string) => ({episodeData: {episode: {id, seriesID, seasonID}}}) as DownloadedEpisodeItem
  const downloadedEpisodes = [download('d1', '7', '7-1'), download('d2', '7', '7-2'), download('d3', '8', '8-1')]

  test.each([
    ['FilterAll', {}, 'new begun done doneHere'],
    ['FilterUnplayed', {}, 'new begun'],
    ['FilterCompleted', {}, 'done'],
    ['FilterDownloads', {seriesID: '7'}, 'd1 d2'],
    ['FilterDownloads', {seriesID: '7', seasonID: '7-2', hasSeasons: true}, 'd2'],
  ])('a car list filtered by %s %j', (filter, place, shown) => {
    expect(ids(filterBy({filterBy: filter, episodes, completedEpisodes: [{id: 'doneHere'}], downloadedEpisodes, ...place}))).toBe(shown)
  })

  test.each([
    ['FilterUnplayed', {}, 'new begun done'],
    ['FilterCompleted', {}, 'new begun done doneHere'],
    ['FilterDownloads', {seriesID: '7'}, 'd1 d2'],
    ['FilterDownloads', {seriesID: '7', seasonID: '7-2'}, 'd2'],
  ])('a show page filtered by %s %j', (currentFilter, place, shown) => {
    expect(ids(getFilteredEpisodes({currentFilter, episodes, completedEpisodeIDs: new Set(['doneHere']), downloadedEpisodes, ...place}))).toBe(shown)
  })

  test('of several copies of an episode, the one with the newest progress is kept', () => {
    const copies = [played('x', 10, '2024-01-01'), null, played('y', 5), played('x', 30, '2024-01-02'), {id: 'x'}, played('x', 20, '2024-01-01')]
    expect(filterDuplicateEpisodes(copies).map(({id, listeningHistory}) => [id, listeningHistory?.items?.[0]?.percentageCompleted])).toEqual([
      ['x', 30],
      ['y', 5],
    ])
    const {scrubbedEpisodes, scrubbedCompletedEpisodes} = filterScrubbedEpisodes({
      episodes: [...copies, {id: 'z', seriesID: '8'}],
      completedEpisodes: [...episodes, ...episodes],
      seriesID: '7',
    })
    expect([ids(scrubbedEpisodes), ids(scrubbedCompletedEpisodes)]).toEqual(['x y', 'new begun done doneHere'])
  })

  test('of several items with a key the last one is kept, and whole numbers come first', () => {
    const items = ['b1', '91', '21', 'b2'].map(text => ({key: text.slice(0, -1), text}))
    expect(deduplicateByKey(items, ({key}) => key).map(({text}) => text)).toEqual(['21', '91', 'b2'])
  })
})
