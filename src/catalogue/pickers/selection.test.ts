import {expect, test} from 'vitest'
import {choose, toggle} from './selection'

const selection = {browse: {'Sort By': 'trending', Language: ['en', 'fr']}}

test('a choice leaves the other choices of the place alone', () => {
  expect(choose(selection, {method: 'Sort By', option: 'a-z'})).toEqual({browse: {'Sort By': 'a-z', Language: ['en', 'fr']}})
  expect(selection.browse['Sort By']).toBe('trending')
})

test.each([
  ['a second press takes the tick away', 'Language', 'en', ['fr']],
  ['a new tick comes last', 'Language', 'de', ['en', 'fr', 'de']],
  ['the first tick of a group starts its list', 'Genre', 'news', ['news']],
])('%s', (_promise, method, option, ticked) => expect(toggle(selection, {method, option}).browse?.[method]).toEqual(ticked))
