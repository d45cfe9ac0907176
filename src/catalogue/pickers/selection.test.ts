import {expect, test} from 'vitest'
import {choose, toggle} from './selection'

const selection = {browse: {'Sort By': 'trending', Language: ['en', 'fr']}}

test('choosing an option keeps the other groups and does not mutate the selection', () => {
  expect(choose(selection, {method: 'Sort By', option: 'a-z'})).toEqual({browse: {'Sort By': 'a-z', Language: ['en', 'fr']}})
  expect(selection.browse['Sort By']).toBe('trending')
})

test.each([
  ['a checked option is unchecked', 'Language', 'en', ['fr']],
  ['a newly checked option is added at the end', 'Language', 'de', ['en', 'fr', 'de']],
  ['the first checked option of a group creates its list', 'Genre', 'news', ['news']],
])('%s', (_title, method, option, checked) => expect(toggle(selection, {method, option}).browse?.[method]).toEqual(checked))
