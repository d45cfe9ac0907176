import {getFontScale} from '#/core/deviceInfo'
import {APP_MODES} from '#/data/content/appMode'
import {COLLECTION_TYPE_BRAZE_CONTENT_CARDS} from '#/data/content/collectionTypes'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import type {ScreenContentCollection} from '#/data/content/records'
import type {AppMode} from '#/data/store/slices/appMode'
import {type ContentCard, PurchasePlatform, TYPE} from '#/data/store/slices/brazeContentCards'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'

// Promotional cards come as one list for the listener. Texts that were set with each say where it stands and whom it is for.

export const CONTENT_CARD_PLACEMENT = {
  HOME: 'home',
  SEARCH: 'search',
  SERIES: 'series',
  LIBRARY: 'library',
  PLAYER: 'player',
  EPISODE_DETAILS: 'episode_details',
} as const
type Placement = (typeof CONTENT_CARD_PLACEMENT)[keyof typeof CONTENT_CARD_PLACEMENT]

// Points, at the ordinary text size.
const SIZES: Record<string, {height: number; image: number}> = {
  [TYPE.CLASSIC]: {height: 120, image: 90},
  [TYPE.IMAGE_ONLY]: {height: 120, image: 120},
  [TYPE.CAPTIONED]: {height: 280, image: 180},
}
const OTHER_SIZE = {height: 120, image: 90}

const ROW_WORDS: Record<string, number> = {headline: 0, mobile: 0, web: 1}

type DeliveredCard = Partial<Omit<ContentCard, 'extras'>> & {extras?: Record<string, string | undefined>}

const list = (text?: string): string[] => (text ? text.split('|').map(part => part.trim()) : [])
const parseRow = (word: string): number => ROW_WORDS[word] ?? Number(word)
const isPurchasePlatform = (text?: string): text is PurchasePlatform => Object.values<string | undefined>(PurchasePlatform).includes(text)

function parseModes(text = 'all'): AppMode[] {
  const words = list(text)
  return [...(words.includes('all') ? [APP_MODES.DEFAULT_MODE] : []), ...(words.includes('kids') ? [APP_MODES.KIDS_MODE] : [])]
}

/** The delivered cards by the name of the place. One that shows in several places stands in each; one without a place, a row or a type in none. */
export function transformRawCards(delivered: readonly object[]): {numCards: number; compendium: Record<string, ContentCard[]>} {
  const compendium = new Map<string, ContentCard[]>()
  let numCards = 0
  for (const card of delivered as DeliveredCard[]) {
    const extras = card.extras ?? {}
    const [screens, rows, indexes] = [list(extras.screen), list(extras.row), list(extras.index)]
    const {id, type} = card
    if (!type || !id || screens.length === 0 || rows.length === 0) continue
    const size = SIZES[type] ?? OTHER_SIZE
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
    screens.forEach((screen, place) => {
      const placed = {screen, row: parseRow(rows[place] ?? ''), index: Number(indexes[place]) || 0, ...shared}
      compendium.set(screen, [...(compendium.get(screen) ?? []), {...card, id, type, extras: placed}])
    })
    numCards++
  }
  return {numCards, compendium: Object.fromEntries(compendium)}
}

type Measured = Pick<ContentCard, 'type'> & {extras: Pick<ContentCard['extras'], 'unscaledHeight' | 'imageSize'>}

/** Text grows in both directions: with the listener's text size the part that holds it becomes higher by its square. */
export function calculateContentCardHeight({type, extras: {unscaledHeight, imageSize}}: Measured, fontScale = getFontScale()): number {
  const growth = Math.max(1, Math.min(fontScale, MAX_FONT_SCALE)) ** 2
  if (type === TYPE.CLASSIC) return unscaledHeight * growth
  if (type === TYPE.CAPTIONED) return (unscaledHeight - imageSize) * growth + imageSize
  return unscaledHeight
}

export type CardRow = {cards: ContentCard[]; height: number}

const inRow = (cards: ContentCard[], fontScale?: number): CardRow => ({
  cards,
  height: Math.max(0, ...cards.map(card => calculateContentCardHeight(card, fontScale))),
})

export type CardFilter = {screen: Placement; row?: number; showId?: string | null; episodeId?: string | null}
type Audience = {mode?: AppMode; purchasePlatform?: PurchasePlatform; fontScale?: number}

const differ = (wanted: unknown, own: unknown) => Boolean(wanted && own && wanted !== own)

/** The cards of a place that are meant for this listener, and for what is on view there, in the order of their row. */
export function filterCards(
  cards: readonly ContentCard[] = [],
  {row, showId, episodeId}: Omit<CardFilter, 'screen'>,
  {mode, purchasePlatform, fontScale}: Audience,
) {
  const kept = cards.filter(
    ({extras}) =>
      !(mode && !extras.modes.includes(mode)) &&
      !differ(purchasePlatform, extras.purchasePlatform) &&
      !differ(showId, extras.showId) &&
      !differ(episodeId, extras.episodeId) &&
      (row === undefined || extras.row === row),
  )
  return inRow(
    sortByKeyAscending(kept, ({extras}) => extras.index),
    fontScale,
  )
}

/** Cards of one place by their row number. A row that is no whole number is never drawn. */
export function splitIntoRows(cards: readonly ContentCard[], fontScale?: number): Map<number, CardRow> {
  const rows = new Set(cards.map(({extras}) => extras.row).filter(row => Number.isInteger(row) && row >= 0))
  const cardsOf = (row: number) => cards.filter(({extras}) => extras.row === row)
  return new Map([...rows].map(row => [row, inRow(cardsOf(row), fontScale)]))
}

type LateCards = {shown: readonly ContentCard[]; latest: readonly ContentCard[]; lastInView: number; fontScale?: number}

/** The latest cards, except for rows that are in view, or above it, and would grow: those keep the cards that are shown, or stay away. */
export function takeWithoutPushing({shown, latest, lastInView, fontScale}: LateCards): ContentCard[] {
  const [before, after] = [shown, latest].map(cards => splitIntoRows(cards, fontScale))
  const pushes = ({extras: {row}}: ContentCard) => row <= lastInView && (after?.get(row)?.height ?? 0) > (before?.get(row)?.height ?? 0)
  return [...latest.filter(card => !pushes(card)), ...shown.filter(pushes)]
}

/** A row of the home screen that the server knows nothing of. */
type ContentCardCollection = ScreenContentCollection & {isContentCardCollection: true; contentCollection: {contentCards: ContentCard[]; height: number}}

export const isContentCardCollection = (row: ScreenContentCollection): row is ContentCardCollection => 'isContentCardCollection' in row

function createBrazeContentCardsCollection(row: number, {cards, height}: CardRow): ContentCardCollection {
  const id = `braze-content-cards-${row}`
  const contentCollection = {id, label: 'Braze Content Cards', type: COLLECTION_TYPE_BRAZE_CONTENT_CARDS, contentCards: cards, height}
  return {id, order: row, isContentCardCollection: true, contentCollection}
}

/** Each row of cards stands before the first of the server's rows whose order is not below its own. */
export function spliceCardsIntoCollections(cardRows: Map<number, CardRow>, collections: readonly ScreenContentCollection[]): ScreenContentCollection[] {
  const ours = [...cardRows].map(([row, inside]) => createBrazeContentCardsCollection(row, inside))
  return sortByKeyAscending([...ours, ...collections], ({order}) => order ?? 0)
}
