import {expect, test} from 'vitest'
import {filterHeroItems, getSlideDirection, shouldRenderAndroidRow, shouldRenderCollection, sortAndFilterHomeScreenCollections} from './collectionRules'

const show = (order: number) => ({id: `show-${order}`, order, series: {id: String(order)}})
const row = (order: number, type: string, items: object[]) => ({
  id: `row-${order}`,
  order,
  contentCollection: {id: `collection-${order}`, type, contentCollectionItems: {items: items as {id: string}[]}},
})

test('rows and their cards stand in the server’s order, without what cannot be drawn', () => {
  const answer = Object.freeze([
    row(3, 'shows', [{id: 'empty', order: 0}]),
    row(1, 'shows', [show(2), show(0), show(1)]),
    row(2, 'web only', [show(0)]),
    {id: 'without content', order: 0},
    null,
  ])
  const drawn = sortAndFilterHomeScreenCollections(answer, ['shows'])
  expect(drawn.map(({id, contentCollection}) => [id, contentCollection?.contentCollectionItems?.items?.map(item => item.id)])).toEqual([
    ['row-1', ['show-0', 'show-1', 'show-2']],
    ['row-3', []],
  ])
})

const film = (actionType: string) => ({id: actionType, action: {actionType}})
const wordmarks = [{name: 'A'}, {name: 'B'}, {name: 'C'}]
const slide = (oldValue: string, newValue: string) => getSlideDirection({width: 390, wordmarks, oldValue, newValue})

test.each([
  ['free listeners are offered free films only', filterHeroItems([film('hero_media_plus'), film('hero_media_free')], false).length, 1],
  ['plus listeners are offered all films', filterHeroItems([film('hero_media_plus'), film('hero_media_free')], true).length, 2],
  ['a phone that can play Dolby Atmos shows its row to plus listeners', shouldRenderCollection('Listen in Dolby Atmos', true, true), true],
  ['other listeners do not see that row', shouldRenderCollection('Listen in Dolby Atmos', false, true), false],
  ['other phones do not show that row', shouldRenderCollection('Listen in Dolby Atmos', true, false), false],
  ['an old Android phone has no row of new episodes', shouldRenderAndroidRow({apiLevel: 28, systemVersion: '9'}), false],
  ['a new one has it, also while only its version is known', shouldRenderAndroidRow({systemVersion: '10'}), true],
  ['a later home page comes from the right', slide('A', 'C'), 390],
  ['an earlier one comes from the left', slide('C', 'A'), -390],
  ['so does one that is not in the list', slide('A', 'D'), -390],
])('%s', (_promise, answer, expected) => expect(answer).toBe(expected))
