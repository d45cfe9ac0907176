import {expect, test} from 'vitest'
import {filterHeroItems, getSlideDirection, shouldRenderAndroidRow, shouldRenderCollection, sortAndFilterHomeScreenCollections} from './collectionRules'

const show = (order: number) => ({id: `show-${order}`, order, series: {id: String(order)}})
const row = (order: number, type: string, items: object[]) => ({
  id: `row-${order}`,
  order,
  contentCollection: {id: `collection-${order}`, type, contentCollectionItems: {items: items as {id: string}[]}},
})

test('rows and their cards are in the server’s order, without unsupported ones', () => {
  const response = Object.freeze([
    row(3, 'shows', [{id: 'empty', order: 0}]),
    row(1, 'shows', [show(2), show(0), show(1)]),
    row(2, 'web only', [show(0)]),
    {id: 'without content', order: 0},
    null,
  ])
  const result = sortAndFilterHomeScreenCollections(response, ['shows'])
  expect(result.map(({id, contentCollection}) => [id, contentCollection?.contentCollectionItems?.items?.map(item => item.id)])).toEqual([
    ['row-1', ['show-0', 'show-1', 'show-2']],
    ['row-3', []],
  ])
})

const media = (actionType: string) => ({id: actionType, action: {actionType}})
const wordmarks = [{name: 'A'}, {name: 'B'}, {name: 'C'}]
const slide = (oldValue: string, newValue: string) => getSlideDirection({width: 390, wordmarks, oldValue, newValue})

test.each([
  ['free users see only free media', filterHeroItems([media('hero_media_plus'), media('hero_media_free')], false).length, 1],
  ['Plus users see all media', filterHeroItems([media('hero_media_plus'), media('hero_media_free')], true).length, 2],
  ['Plus users with a compatible phone see the Dolby Atmos row', shouldRenderCollection('Listen in Dolby Atmos', true, true), true],
  ['free users do not see the Dolby Atmos row', shouldRenderCollection('Listen in Dolby Atmos', false, true), false],
  ['phones without Dolby Atmos do not show its row', shouldRenderCollection('Listen in Dolby Atmos', true, false), false],
  ['old Android phones have no row of new episodes', shouldRenderAndroidRow({apiLevel: 28, systemVersion: '9'}), false],
  ['newer ones have it, even if only the system version is known', shouldRenderAndroidRow({systemVersion: '10'}), true],
  ['a later home page slides in from the right', slide('A', 'C'), 390],
  ['an earlier one slides in from the left', slide('C', 'A'), -390],
  ['an unknown one slides in from the left', slide('A', 'D'), -390],
])('%s', (_title, result, expected) => expect(result).toBe(expected))
