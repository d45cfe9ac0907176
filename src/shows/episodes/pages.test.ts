import {expect, test} from 'vitest'
import {appendToAllEpisodes, appendToSeason, getNextToken} from './pages'

const items = (...ids: string[]) => ids.map(id => ({id}))

test('an episode that a new one has pushed onto the next page is not listed twice', () => {
  const merged = appendToAllEpisodes({searchEpisodes: {items: items('c', 'b')}}, {fetchMoreResult: {searchEpisodes: {items: items('b', 'a')}}})
  expect(merged.searchEpisodes?.items?.map(({id}) => id)).toEqual(['c', 'b', 'a'])
})

test('a season ends with the page that names no next one', () => {
  const first = {episodesBySeason: {items: items('a'), nextToken: 'next'}}
  expect(getNextToken(first)).toEqual({nextToken: 'next'})
  expect(getNextToken(appendToSeason(first, {fetchMoreResult: {episodesBySeason: {items: items('b')}}}))).toBeNull()
})
