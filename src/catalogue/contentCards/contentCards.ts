import {getFontScale} from '#/core/deviceInfo'
import {APP_MODES} from '#/data/content/appMode'
import {COLLECTION_TYPE_BRAZE_CONTENT_CARDS} from '#/data/content/collectionTypes'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import type {ScreenContentCollection} from '#/data/content/records'
import type {AppMode} from '#/data/store/slices/appMode'
import {type CardLayout, type ContentCard, PurchasePlatform, TYPE} from '#/data/store/slices/brazeContentCards'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'

// The marketing service delivers all promotional cards of a user in one list. The `extras` of each card define its position and its audience.

export const CONTENT_CARD_PLACEMENT = {
  HOME: 'home',
  SEARCH: 'search',
  SERIES: 'series',
  LIBRARY: 'library',
  PLAYER: 'player',
  EPISODE_DETAILS: 'episode_details',
} as const
type Placement = (typeof CONTENT_CARD_PLACEMENT)[keyof typeof CONTENT_CARD_PLACEMENT]

// In points, at the default font size.
const SIZES: Record<string, {height: number; image: number}> = {
  [TYPE.CLASSIC]: {height: 120, image: 90},
  [TYPE.IMAGE_ONLY]: {height: 120, image: 120},
  [TYPE.CAPTIONED]: {height: 280, image: 180},
} satisfies Record<CardLayout, unknown>
const DEFAULT_SIZE = {height: 120, image: 90}

const ROW_NAMES: Record<string, number> = {headline: 0, mobile: 0, web: 1}

type DeliveredCard = Partial<Omit<ContentCard, 'extras'>> & {extras?: Record<string, string | undefined>}

const list = (text?: string): string[] => (text ? text.split('|').map(part => part.trim()) : [])
const parseRow = (row: string): number => ROW_NAMES[row] ?? Number(row)
const isPurchasePlatform = (text?: string): text is PurchasePlatform => Object.values<string | undefined>(PurchasePlatform).includes(text)

function parseModes(text = 'all'): AppMode[] {
  const words = list(text)
  return [...(words.includes('all') ? [APP_MODES.DEFAULT_MODE] : []), ...(words.includes('kids') ? [APP_MODES.KIDS_MODE] : [])]
}

/** Groups the cards by screen. A card can be on several screens. Cards without a screen, a row or a type are left out. */
export function transformRawCards(delivered: readonly (object | null)[]): {numCards: number; compendium: Record<string, ContentCard[]>} {
  const compendium = new Map<string, ContentCard[]>()
  let numCards = 0
  for (const card of delivered as (DeliveredCard | null)[]) {
    const {id, type} = card ?? {}
    const extras = card?.extras ?? {}
    const [screens, rows, indexes] = [list(extras.screen), list(extras.row), list(extras.index)]
    if (!type || !id || screens.length === 0 || rows.length === 0) continue
    const size = SIZES[type] ?? DEFAULT_SIZE
    const shared = {
      modes: parseModes(extras.mode),
      hideImage: extras.hide_image === 'true',
      imageSize: Number(extras.image_size) || size.image,
      unscaledHeight: Number(extras.height) || size.height,
      showId: extras.show_id,
      episodeId: extras.episode_id,
      dismissible: extras.dismissible === 'true',
      backgroundColor: extras.background_color,
      purchasePlatform: isPurchasePlatform(extras.purchase_platform) ? extras.purchase_platform : undefined,
    }
    screens.forEach((screen, position) => {
      const placed = {screen, row: parseRow(rows[position] ?? ''), index: Number(indexes[position]) || 0, ...shared}
      compendium.set(screen, [...(compendium.get(screen) ?? []), {...card, id, type, extras: placed}])
    })
    numCards++
  }
  return {numCards, compendium: Object.fromEntries(compendium)}
}

type Measured = Pick<ContentCard, 'type'> & {extras: Pick<ContentCard['extras'], 'unscaledHeight' | 'imageSize'>}

/** Text grows in width and height, so the part of the card with text grows with the square of the font scale. */
export function calculateContentCardHeight({type, extras: {unscaledHeight, imageSize}}: Measured, fontScale = getFontScale()): number {
  const factor = Math.max(1, Math.min(fontScale, MAX_FONT_SCALE)) ** 2
  if (type === TYPE.CLASSIC) return unscaledHeight * factor
  if (type === TYPE.CAPTIONED) return (unscaledHeight - imageSize) * factor + imageSize
  return unscaledHeight
}

export type CardRow = {cards: ContentCard[]; height: number}

const createRow = (cards: ContentCard[], fontScale?: number): CardRow => ({
  cards,
  height: Math.max(0, ...cards.map(card => calculateContentCardHeight(card, fontScale))),
})

export type CardFilter = {screen: Placement; row?: number; showId?: string | null; episodeId?: string | null}
type Audience = {mode?: AppMode; purchasePlatform?: PurchasePlatform; fontScale?: number}

const isMismatch = (expected: unknown, actual: unknown) => Boolean(expected && actual && expected !== actual)

/** The cards for this user, show and episode, sorted by index. */
export function filterCards(
  cards: readonly ContentCard[] = [],
  {row, showId, episodeId}: Omit<CardFilter, 'screen'>,
  {mode, purchasePlatform, fontScale}: Audience,
) {
  const matching = cards.filter(
    ({extras}) =>
      !(mode && !extras.modes.includes(mode)) &&
      !isMismatch(purchasePlatform, extras.purchasePlatform) &&
      !isMismatch(showId, extras.showId) &&
      !isMismatch(episodeId, extras.episodeId) &&
      (row === undefined || extras.row === row),
  )
  return createRow(
    sortByKeyAscending(matching, ({extras}) => extras.index),
    fontScale,
  )
}

/** Groups the cards of a screen by row. Rows that are not a whole number are left out. */
export function splitIntoRows(cards: readonly ContentCard[], fontScale?: number): Map<number, CardRow> {
  const rows = new Set(cards.map(({extras}) => extras.row).filter(row => Number.isInteger(row) && row >= 0))
  const cardsOf = (row: number) => cards.filter(({extras}) => extras.row === row)
  return new Map([...rows].map(row => [row, createRow(cardsOf(row), fontScale)]))
}

type LateCards = {shown: readonly ContentCard[]; latest: readonly ContentCard[]; lastInView: number; fontScale?: number}

/** Takes the latest cards without a layout shift: rows in view or above it keep their old cards if they would grow. */
export function takeWithoutPushing({shown, latest, lastInView, fontScale}: LateCards): ContentCard[] {
  const [before, after] = [shown, latest].map(cards => splitIntoRows(cards, fontScale))
  const wouldShift = ({extras: {row}}: ContentCard) => row <= lastInView && (after?.get(row)?.height ?? 0) > (before?.get(row)?.height ?? 0)
  return [...latest.filter(card => !wouldShift(card)), ...shown.filter(wouldShift)]
}

/** A row of the home screen that does not come from our server. */
type ContentCardCollection = ScreenContentCollection & {isContentCardCollection: true; contentCollection: {contentCards: ContentCard[]; height: number}}

export const isContentCardCollection = (row: ScreenContentCollection): row is ContentCardCollection => 'isContentCardCollection' in row

function createBrazeContentCardsCollection(row: number, {cards, height}: CardRow): ContentCardCollection {
  const id = `braze-content-cards-${row}`
  const contentCollection = {id, label: 'Braze Content Cards', type: COLLECTION_TYPE_BRAZE_CONTENT_CARDS, contentCards: cards, height}
  return {id, order: row, isContentCardCollection: true, contentCollection}
}

/** Inserts each row of cards before the first of the server's rows with the same or a higher order. */
export function spliceCardsIntoCollections(cardRows: Map<number, CardRow>, collections: readonly ScreenContentCollection[]): ScreenContentCollection[] {
  const cardCollections = [...cardRows].map(([row, cardRow]) => createBrazeContentCardsCollection(row, cardRow))
  return sortByKeyAscending([...cardCollections, ...collections], ({order}) => order ?? 0)
}
