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
  null,
])

test('a card without a row is left out, the others are listed under each of their screens', () => {
  expect(numCards).toBe(6)
  expect(Object.keys(compendium)).toEqual(['home', 'search', 'series'])
  expect(compendium.search?.[0]?.extras).toMatchObject({screen: 'search', row: 0, index: 1})
})

type Query = {screen: string; mode?: AppMode; purchasePlatform?: PurchasePlatform; showId?: string; row?: number}

test.each<[string, Query, string[]]>([
  ['without app modes, all cards are shown in the order of their index', {screen: 'home'}, ['kids', 'everyone', 'web', 'twice']],
  ['kids mode shows the cards for kids', {screen: 'home', mode: 'KIDS_MODE'}, ['kids', 'everyone']],
  ['default mode shows the others', {screen: 'home', mode: 'DEFAULT_MODE'}, ['everyone', 'web', 'twice']],
  ['free users do not see a card for web subscribers', {screen: 'home', purchasePlatform: 'free', row: 0}, ['kids']],
  ['a show has its own cards and those for all shows', {screen: 'series', showId: '1001'}, ['show', 'any show']],
  ['a show has no cards of another show', {screen: 'series', showId: '1002'}, ['any show']],
  ['a screen without cards has none', {screen: 'player'}, []],
])('%s', (_title, {screen, ...query}, shown) => expect(filterCards(compendium[screen], query, query).cards.map(({id}) => id)).toEqual(shown))

test('a row of cards comes before the server’s row with the same order', () => {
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
  ['a new row that would push down visible content is not added', [], placed('new', 2), []],
  ['a new row further down is added', [], placed('new', 3), ['new']],
  ['a visible row that would grow keeps its old cards', placed('old', 1), placed('new', 1, 280), ['old']],
  ['a card is replaced by another one of the same height', placed('old', 1), placed('new', 1), ['new']],
  ['a card that is no longer delivered is removed', placed('old', 1), [], []],
])('cards that arrive after the screen is shown: %s', (_case, shown, latest, expected) =>
  expect(takeWithoutPushing({shown, latest, lastInView: 2}).map(({id}) => id)).toEqual(expected),
)

test.each([
  ['Classic', 120, 90, 202.8],
  ['ImageOnly', 120, 120, 120],
  ['Captioned', 280, 180, 349],
])('only the part with text grows with the font size: %s', (type, unscaledHeight, imageSize, height) =>
  expect(calculateContentCardHeight({type, extras: {unscaledHeight, imageSize}}, 1.3)).toBeCloseTo(height),
)
