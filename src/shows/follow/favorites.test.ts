import {expect, test} from 'vitest'
import {handleFavoriteShows} from './favorites'

test('the newest episode of each followed show is listed until it has been played', () => {
  const show = (id: string, releaseDate: string, percentageCompleted?: number) => ({
    id,
    series: {id, episodes: {items: [{id: `newest of ${id}`, releaseDate, listeningHistory: {items: percentageCompleted ? [{percentageCompleted}] : []}}]}},
  })
  const favorites = [show('old', '2026-01-01'), show('heard', '2026-03-01', 95), show('begun', '2026-02-01', 40), {id: 'empty', series: {id: 'empty'}}]
  expect(handleFavoriteShows(favorites).map(({id}) => id)).toEqual(['newest of begun', 'newest of old'])
})
