import {expect, test} from 'vitest'
import type {AppMode} from '#/data/store/slices/appMode'
import type {PurchasePlatform} from '#/data/store/slices/brazeContentCards'
import {calculateContentCardHeight, filterCards, spliceCardsIntoCollections, splitIntoRows, takeWithoutPushing, transformRawCards} from './contentCards'

const card = (id: string, extras: object) => ({id, type: 'Classic', extras})
const {numCards, compendium} = transformRawCards([
  card('twice', {screen: 'home | search', row: '2', index: '5|1'}),
  card('kids', {screen: 'home', row: 'headline', mode: 'kids'}),
  card('everyone', {screen: 'home', row: '2', index: 'soon', mode: 'all|kids'}),
  card('web', {screen: 'home', row: 'mobile', purchase_platform: 'web'}),
  card('show', {screen: 'series', row: '0', show_id: '1001'}),
  card('any show', {screen: 'series', row: 'somewhere'}),
  card('nowhere', {screen: 'home', index: '0'}),
])

test('a card without a row is left out, the others stand in each of their places', () => {
  expect(numCards).toBe(6)
  expect(Object.keys(compendium)).toEqual(['home', 'search', 'series'])
  expect(compendium.search?.[0]?.extras).toMatchObject({screen: 'search', row: 0, index: 1})
})

type Question = {screen: string; mode?: AppMode; purchasePlatform?: PurchasePlatform; showId?: string; row?: number}

test.each<[string, Question, string[]]>([
  ['without app modes everybody sees all, in the order of their row', {screen: 'home'}, ['kids', 'everyone', 'web', 'twice']],
  ['children see theirs', {screen: 'home', mode: 'KIDS_MODE'}, ['kids', 'everyone']],
  ['the others see the rest', {screen: 'home', mode: 'DEFAULT_MODE'}, ['everyone', 'web', 'twice']],
  ['a card for web subscribers is not for free listeners', {screen: 'home', purchasePlatform: 'free', row: 0}, ['kids']],
  ['a show has its own cards and those for all', {screen: 'series', showId: '1001'}, ['show', 'any show']],
  ['and not those of another one', {screen: 'series', showId: '1002'}, ['any show']],
  ['an unknown place has none', {screen: 'player'}, []],
])('%s', (_promise, {screen, ...question}, shown) => expect(filterCards(compendium[screen], question, question).cards.map(({id}) => id)).toEqual(shown))

test('rows of cards stand before the server’s rows of the same number', () => {
  const rows = splitIntoRows([...filterCards(compendium.home, {}, {}).cards, ...(compendium.series ?? [])])
  const server = [0, 1, 2].map(order => ({id: `server-${order}`, order}))
  expect(spliceCardsIntoCollections(rows, server).map(({id}) => id)).toEqual([
    'braze-content-cards-0',
    'server-0',
    'server-1',
    'braze-content-cards-2',
    'server-2',
  ])
})

const placed = (id: string, row: number, height = 120) =>
  transformRawCards([card(id, {screen: 'home', row: String(row), height: String(height)})]).compendium.home ?? []
test.each([
  ['a row that is new pushes down what is in view, and waits', [], placed('new', 2), []],
  ['further down it is taken', [], placed('new', 3), ['new']],
  ['one that would grow keeps what it shows', placed('old', 1), placed('new', 1, 280), ['old']],
  ['another card of the same height is taken', placed('old', 1), placed('new', 1), ['new']],
  ['a card that is no longer offered goes', placed('old', 1), [], []],
])('promotions that come late: %s', (_case, shown, latest, expected) =>
  expect(takeWithoutPushing({shown, latest, lastInView: 2}).map(({id}) => id)).toEqual(expected),
)

test.each([
  ['Classic', 120, 90, 202.8],
  ['ImageOnly', 120, 120, 120],
  ['Captioned', 280, 180, 349],
])('with larger text only what holds text grows: %s', (type, unscaledHeight, imageSize, height) =>
  expect(calculateContentCardHeight({type, extras: {unscaledHeight, imageSize}}, 1.3)).toBeCloseTo(height),
)
