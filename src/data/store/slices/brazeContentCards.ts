import type {ActionsOf} from './ActionsOf'
import type {AppMode} from './appMode'

export const SET_CONTENT_CARDS = 'SET_CONTENT_CARDS'

/** Layouts of a marketing card. */
export const TYPE = {CLASSIC: 'Classic', IMAGE_ONLY: 'ImageOnly', CAPTIONED: 'Captioned'} as const
export type CardLayout = (typeof TYPE)[keyof typeof TYPE]
/** Where the user has subscribed. */
export const PurchasePlatform = {WEB: 'web', MOBILE: 'mobile', FREE: 'free'} as const
export type PurchasePlatform = (typeof PurchasePlatform)[keyof typeof PurchasePlatform]

/** A marketing card in one of its slots. */
export type ContentCard = {
  id: string
  /** One of `TYPE`, or something newer. */
  type: string
  url?: string | null
  openURLInWebView?: boolean
  image?: string | null
  title?: string | null
  cardDescription?: string | null
  extras: {
    screen: string
    row: number
    index: number
    modes: AppMode[]
    hideImage: boolean
    /** Points, as is `unscaledHeight`. */
    imageSize: number
    unscaledHeight: number
    showId?: string
    episodeId?: string
    dismissible: boolean
    backgroundColor?: string
    purchasePlatform?: PurchasePlatform
  }
}
/** By the name of the slot. */
export type ContentCards = Readonly<Record<string, ContentCard[]>>

export const initialState = {
  contentCards: {} as ContentCards,
  /** This user's cards have loaded, from the marketing service or from the storage. */
  isKnown: false,
}
export type BrazeContentCardsState = typeof initialState

export type BrazeContentCardsAction = ActionsOf<{[SET_CONTENT_CARDS]: {contentCards: ContentCards}}>

export const setContentCards = (contentCards: ContentCards) => ({type: SET_CONTENT_CARDS, payload: {contentCards}}) as const

export function brazeContentCardsReducer(state: BrazeContentCardsState = initialState, action: BrazeContentCardsAction): BrazeContentCardsState {
  return action.type === SET_CONTENT_CARDS ? {...action.payload, isKnown: true} : state
}
