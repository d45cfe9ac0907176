import {expect, test} from 'vitest'
import {centerFocusedTab, doesWordmarkWidthExceedLimit, filterOnVisibilityWordmarkList, type Wordmark} from './wordmarks'

const wordmark = (value: string, visibility: Wordmark['visibility'] = 'all'): Wordmark => ({name: value, type: 'filter', value, visibility})
const wordmarkList = [
  wordmark('home', 'brimolaPlus'),
  wordmark('home-kids'),
  wordmark('home-velmora', 'brimolaPlus'),
  wordmark('home-dunmarch'),
  wordmark('unmapped'),
]
const siteMode = {siteModeEnabled: true, mapping: {'home-kids': 'KIDS_MODE', 'home-velmora': 'VELMORA', 'home-dunmarch': 'DUNMARCH'}}
const regionEnabledModes = ['KIDS_MODE', 'VELMORA']

test.each([
  ['the region and the tier decide which home pages are offered', {siteMode}, ['home', 'home-kids']],
  ['plus listeners get theirs too', {siteMode, hasBrimolaPlus: true}, ['home', 'home-kids', 'home-velmora']],
  ['where regions do not count, the tier alone decides', {siteMode: {siteModeEnabled: false}}, ['home', 'home-kids', 'home-dunmarch', 'unmapped']],
])('%s', (_promise, listener, offered) =>
  expect(filterOnVisibilityWordmarkList({wordmarkList, regionEnabledModes, ...listener}).map(({value}) => value)).toEqual(offered),
)

const two = [wordmark('home'), wordmark('home-kids')]
const wordMarkData = [
  {x: 0, width: 100},
  {x: 116, width: 100},
  {x: 232, width: 100},
]

test.each([
  ['two logos and the space between them just fit', doesWordmarkWidthExceedLimit({limit: 234, wordmarks: two}), false],
  ['a point less is too little', doesWordmarkWidthExceedLimit({limit: 233, wordmarks: two}), true],
  ['a chosen logo moves to the middle', centerFocusedTab({index: 1, wordMarkData, widthLimit: 200}), 66],
  ['the first one stays at the edge', centerFocusedTab({index: 0, wordMarkData, widthLimit: 200}), 0],
  ['where all fit, nothing moves', centerFocusedTab({index: 2, wordMarkData, widthLimit: 332}), -1],
])('%s', (_promise, answer, expected) => expect(answer).toBe(expected))
