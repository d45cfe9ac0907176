/*
 * Holds feature flags and promotional cards as constant data. Links and picture addresses are put
 * together once, when the module loads, so `settings` has to be complete before the first import.
 * What a card shows is in its typed fields, while where it appears is packed into the strings of
 * `extras`.
 */
import {settings} from '../src/settings.ts'
import {picture} from './addresses.ts'

// The content cards and feature flags that all users get. Lists inside `extras` are separated by "|", with one entry for each screen.

export type Flag = {id: string; enabled: boolean}
/**
 * A card as it is sent to the client.
 */
type Card = {
  id: string
  type: 'Classic' | 'ImageOnly' | 'Captioned'
  url: string | null
  openURLInWebView: boolean
  /**
   * Null for a card without a picture. Otherwise the name given to `picture` has an entry in
   * `cardPictures`, which holds the drawing and its proportions.
   */
  image: string | null
  title: string
  cardDescription: string
  /**
   * Numbers and booleans are strings here too. Entries at the same position belong together:
   * screen 'home|library' with row '2|0' and index '0|0' means row 2 on the home page and row 0 in
   * the library, first place in both.
   */
  extras: Record<string, string>
}

/**
 * The ids mix hyphens and underscores, so they have to be copied exactly.
 */
export const flags: Flag[] = [
  {id: 'autoplay-hero', enabled: false},
  {id: 'hero-update-v2', enabled: false},
  {id: 'android_auto', enabled: false},
]

/**
 * Classic cards with a picture request 270 and the other two types 1050. In `cardPictures` the
 * former are square and the latter wider than high, so changing a card's type usually means
 * changing both.
 */
export const cards: Card[] = [
  {
    id: 'winter-timetable',
    type: 'Captioned',
    url: 'brimola:///series/1001',
    openURLInWebView: false,
    image: picture('card', 'winter-timetable', 1050),
    title: 'Sixty-five nights at sea',
    cardDescription: 'The Winter Timetable is complete. Bring a flask, leave the light on and start with The Cellist.',
    extras: {screen: 'home|search', row: '2', index: '5|1'},
  },
  {
    id: 'what-the-fire-kept',
    type: 'Captioned',
    url: 'brimola:///series/1007',
    openURLInWebView: false,
    image: picture('card', 'what-the-fire-kept', 1050),
    title: 'The case is closed',
    cardDescription: 'All six parts of Kiln are out. Nobody will tell you who has the lid.',
    extras: {screen: 'home', row: '2', index: '6', background_color: '#43170F'},
  },
  {
    id: 'letters-to-the-ledger',
    type: 'Classic',
    url: `${settings.publicUrl}/pages/morning-ledger/letters`,
    openURLInWebView: true,
    image: picture('card', 'letters-to-the-ledger', 270),
    title: 'What did it cost you?',
    cardDescription: 'Send Anneke and Tobias a receipt. The strangest is read on Friday.',
    extras: {screen: 'player|episode_details', row: '0|0', index: '0|0', show_id: '1002', background_color: '#2F7D69'},
  },
  {
    id: 'headphones-on',
    type: 'Classic',
    url: 'brimola:///series/1006',
    openURLInWebView: false,
    image: null,
    title: 'Headphones on',
    cardDescription: 'This street was recorded from the middle.',
    extras: {screen: 'player|episode_details', row: '0|0', index: '1|1', episode_id: '1006003', hide_image: 'true', height: '90'},
  },
  {
    id: 'plus-by-mail',
    type: 'Classic',
    url: `${settings.publicUrl}/pages/subscription`,
    openURLInWebView: false,
    image: null,
    title: 'Your subscription was renewed',
    cardDescription: 'Only for those who subscribed on the web site.',
    extras: {screen: 'home|library', row: '2|0', index: '0|0', purchase_platform: 'web'},
  },
  {
    id: 'deck-plan',
    type: 'Classic',
    url: `${settings.publicUrl}/pages/the-long-ferry/deck-plan`,
    openURLInWebView: true,
    image: picture('card', 'deck-plan', 270),
    title: 'Get lost on board',
    cardDescription: 'The deck plan, as Nell drew it. There is one staircase too many.',
    extras: {screen: 'series', row: '0', index: '0', show_id: '1001'},
  },
  {
    id: 'button-makes-a-splash',
    type: 'ImageOnly',
    url: 'brimola:///series/1026',
    openURLInWebView: false,
    image: picture('card', 'button-makes-a-splash', 1050),
    title: 'Button makes a splash',
    cardDescription: '',
    extras: {screen: 'home', row: '4', index: '0', mode: 'kids'},
  },
  {
    id: 'take-it-with-you',
    type: 'Classic',
    url: null,
    openURLInWebView: false,
    image: picture('card', 'take-it-with-you', 270),
    title: 'No signal? No problem',
    cardDescription: 'Download an episode before the tunnel and hear how it ends.',
    extras: {screen: 'library', row: '0', index: '0', dismissible: 'true'},
  },
  {
    id: 'without-a-row',
    type: 'Classic',
    url: null,
    openURLInWebView: false,
    image: null,
    title: 'Nobody sees this one',
    cardDescription: 'It names no row, so the application leaves it out.',
    extras: {screen: 'home', index: '0'},
  },
]
