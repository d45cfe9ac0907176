import {expect, test} from 'vitest'
import {centerFocusedTab, doesWordmarkWidthExceedLimit, filterOnVisibilityWordmarkList, type Wordmark} from './wordmarks'

const wordmark = (value: string, visibility: Wordmark['visibility'] = 'all'): Wordmark => ({name: value, type: 'filter', value, visibility})
const link = (path: string): Wordmark => ({...wordmark(`brimola://${path}`), type: 'deeplink'})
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
  ['free users see the home pages of their region', {siteMode}, ['home', 'home-kids']],
  ['Plus users also see the Plus home pages', {siteMode, hasBrimolaPlus: true}, ['home', 'home-kids', 'home-velmora']],
  ['with site modes disabled, the region is ignored', {siteMode: {siteModeEnabled: false}}, ['home', 'home-kids', 'home-dunmarch', 'unmapped']],
  [
    'in kids mode, a logo opens a link only if that names the home page for kids',
    {siteMode: {siteModeEnabled: false}, isForKids: true, wordmarkList: [wordmark('home-kids'), link('series/1'), link('series/2?mode=home-kids')]},
    ['home-kids', 'brimola://series/2?mode=home-kids'],
  ],
])('%s', (_title, options, expected) =>
  expect(filterOnVisibilityWordmarkList({wordmarkList, regionEnabledModes, ...options}).map(({value}) => value)).toEqual(expected),
)

const two = [wordmark('home'), wordmark('home-kids')]
const wordMarkData = [
  {x: 0, width: 100},
  {x: 116, width: 100},
  {x: 232, width: 100},
]

test.each([
  ['two logos with their gap just fit', doesWordmarkWidthExceedLimit({limit: 234, wordmarks: two}), false],
  ['one point less is too narrow', doesWordmarkWidthExceedLimit({limit: 233, wordmarks: two}), true],
  ['the selected logo is centred', centerFocusedTab({index: 1, wordMarkData, widthLimit: 200}), 66],
  ['the first logo stays at the edge', centerFocusedTab({index: 0, wordMarkData, widthLimit: 200}), 0],
  ['nothing scrolls if all logos fit', centerFocusedTab({index: 2, wordMarkData, widthLimit: 332}), -1],
])('%s', (_title, result, expected) => expect(result).toBe(expected))
