import {describe, expect, test} from 'vitest'
import {FILTER, filterBy, getFilteredEpisodes, getInitialSortFilter, SORT, sortEpisodes} from './episodeLists'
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
  const played = (id: string, percentageCompleted: number): Episode => ({id, seriesID: '7', listeningHistory: {items: [{percentageCompleted}]}})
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
})
