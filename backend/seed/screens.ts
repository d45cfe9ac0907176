/*
 * Describes the home pages as screens made of rows, and rows made of cards. Small helpers wrap ids
 * as content, `row` completes them with defaults and derived ids, and `brandHome` arranges rows
 * for the two brand pages. Rows of a dynamic type carry no cards; their collection id leads to a
 * list in `dynamicCollections`, so the names in both places must agree. Episode, season and series
 * ids are literal and have to match what `records.ts` derives.
 */
import {settings} from '../src/settings.ts'
import {media, pictures} from './addresses.ts'
import type {Content, Screen, ScreenItem, ScreenRow} from './types.ts'

// The content of the home pages. The client sorts rows and cards by `order`, so they can be listed here in any sequence.

const series = (...ids: string[]): Content[] => ids.map(seriesID => ({seriesID}))
const episodes = (...ids: string[]): Content[] => ids.map(episodeID => ({episodeID}))
const season = (seasonID: string): Content => ({seasonID})
const mix = (curatedMixID: string): Content => ({curatedMixID})

/** The cover with its title further down, because large cards have a button at the top. */
function posterOf({seriesID, seasonID, episodeID, curatedMixID}: Content) {
  // A card is expected to carry one id, and the first one found decides: episode 1001013 asks for
  // the poster 'episode-1001013'. For a card without an id, `find` returns undefined, and the
  // empty list keeps the destructuring from failing.
  const [kind, id] = Object.entries({series: seriesID, season: seasonID, episode: episodeID, mix: curatedMixID}).find(([, one]) => one) ?? []
  return id ? pictures('poster', `${kind}-${id}`) : []
}

/**
 * A card may preset any field of the finished item except `id`, which `row` derives from the
 * card's position.
 */
type Card = Content & Partial<Omit<ScreenItem, keyof Content | 'id'>>

/** `order` must be a unique integer, since the ids are derived from it. */
function row(screen: string, order: number, type: string, label: string, cards: Card[] = [], collectionID = `${screen}-${order}`): ScreenRow {
  // The card is spread last, so its own `order`, `images` or `active` replace the defaults. The id
  // follows the position in the list, even where `order` differs: the first hero card is
  // 'home-0-1' but has order 1. Posters are added only for types ending in `_hero`; `film` brings
  // its own pictures instead. If one card of a row sets `order`, the others should too, since the
  // default is the index and could collide.
  const items = cards.map(
    (card, index): ScreenItem => ({
      id: `${collectionID}-${index + 1}`,
      order: index,
      active: 1,
      tab: null,
      header: null,
      marketingTag: null,
      ctaLabel: null,
      exclusiveSeason: false,
      images: type.endsWith('_hero') ? posterOf(card) : [],
      action: null,
      ...card,
    }),
  )
  // The row id always comes from the screen and `order`, while the collection id can be given
  // separately, as with 'popular'.
  return {id: `${screen}-row-${order}`, order, active: 1, collection: {id: collectionID, label, type, items}}
}

const lastWeek = new Date(settings.seedNow.getTime() - 7 * 86_400_000).toISOString()

/** A promotional video, which opens in its own player. */
function film(actionType: 'hero_media_free' | 'hero_media_plus', id: string, seriesName: string, title: string, order: number): Card {
  // `id` names both the card picture and the video file, so both must exist under the same name.
  // `metadata` is a JSON string within the record, not a nested object.
  return {
    order,
    header: title,
    ctaLabel: 'Watch Now',
    marketingTag: actionType === 'hero_media_plus' ? 'Only on Brimola+' : 'New film',
    images: pictures('card', id),
    action: {actionType, destination: media(`video/${id}.m3u8`), metadata: JSON.stringify({seriesName, title, date: lastWeek, explicit: false})},
  }
}

/**
 * These are shown by `order`, not as listed: The Long Ferry, Kiln, Paper Lanterns, the mix, the
 * free film and the one for subscribers.
 */
const hero: Card[] = [
  {...season('1007-1'), order: 1, header: 'Kiln', marketingTag: 'The complete investigation', ctaLabel: 'Open the Case'},
  film('hero_media_plus', 'after-dark-sessions', 'Velmora After Dark', 'The Midnight Session', 5),
  {episodeID: '1001013', order: 0, header: 'The Long Ferry', marketingTag: 'Tonight’s crossing', ctaLabel: 'Come Aboard'},
  {...mix('2001'), order: 3, marketingTag: 'Playlist', ctaLabel: 'Start the Mix'},
  {seriesID: '1004', order: 2, tab: 'extras', header: 'Paper Lanterns', marketingTag: 'Coming soon', ctaLabel: 'Hear the Trailer'},
  film('hero_media_free', 'building-a-ferry', 'The Long Ferry', 'How to Build a Ferry in a Bathtub', 4),
]

/**
 * Orders run from 0 to 11, with 9 used only in end-to-end tests; its collection 'missing' has no
 * entry in `dynamicCollections`, unlike 'empty', which is a list without content. The `{}` card
 * becomes an item without a content id. `row` has no parameter for inactive rows, so the last one
 * overrides `active` on the finished row.
 */
const home: Screen = {
  type: 'home',
  rows: [
    row('home', 3, 'homeScreen_dynamicContent', 'Popular Right Now', [], 'popular'),
    row('home', 0, 'homeScreen_hero', 'Featured', hero),
    row('home', 7, 'homeScreen_mixedContent', 'For a Slow Sunday', [
      ...series('1032', '1012', '1018'),
      {},
      {...series('1016')[0], active: 0},
      ...episodes('1006007', '1020002'),
      mix('2002'),
      ...series('1022'),
    ]),
    row('home', 2, 'homeScreen_continueListening', 'Continue Listening'),
    row('home', 10, 'homeScreen_allSeries', 'All Podcasts'),
    row('home', 5, 'homeScreen_featuredShows', 'Featured Shows', series('1001', '1009')),
    row('home', 1, 'homeScreen_mixedContent', 'New & Featured', [
      ...series('1017'),
      season('1001-2'),
      ...episodes('1021003'),
      mix('2002'),
      ...series('1033', '1011'),
      ...episodes('1024003', '1009250'),
      {...season('1001-3'), exclusiveSeason: true},
      ...series('1006', '1013'),
    ]),
    row('home', 6, 'homeScreen_mixedContent', 'Listen in Dolby Atmos', [...episodes('1006003'), ...series('1006')]),
    row('home', 4, 'homeScreen_newEpisodes', 'New from Your Shows'),
    // Tests need a row that fails to load. In development its retries would only fill the console with errors.
    ...(settings.forJourneys ? [row('home', 9, 'homeScreen_dynamicContent', 'Picked for You', [], 'missing')] : []),
    row('home', 8, 'homeScreen_dynamicContent', 'Near You', [], 'empty'),
    {...row('home', 11, 'homeScreen_mixedContent', 'Last Summer', series('1002', '1031')), active: 0},
  ],
}

/** The six types of row that a home page supports, and one that only the web site supports. */
function brandHome(brand: string, featured: Card[], label: string, more: Card[], dynamic: string): Screen {
  // The prefix keeps row and collection ids of the brands apart, as in 'home-velmora-row-0'. The
  // same string is the wordmark's `value` in `documents.ts`, so a brand must be spelled alike in
  // both.
  const type = `home-${brand}`
  return {
    type,
    rows: [
      row(type, 2, 'screen_newEpisodes', 'New from Your Shows'),
      row(type, 0, 'screen_hero', 'Featured', featured),
      row(type, 6, 'screen_showRecommendationsByGenre', 'More Like This', series('1019')),
      row(type, 1, 'screen_continueListening', 'Continue Listening'),
      row(type, 3, 'screen_mixedContent', label, more),
      row(type, 5, 'screen_allSeries', 'All Podcasts'),
      row(type, 4, 'screen_dynamicContent', 'Popular Right Now', [], dynamic),
    ],
  }
}

/**
 * The four types correspond to the filter wordmarks in `documents.ts`. The kids page is written
 * out because its rows differ from those of `brandHome`: it has two rows of mixed content and no
 * dynamic one.
 */
export const screens: Screen[] = [
  home,
  brandHome(
    'velmora',
    [
      {seriesID: '1010', marketingTag: 'Every Friday night', ctaLabel: 'Turn It Up'},
      {episodeID: '1011001', header: 'The Velmora Tapes', marketingTag: 'Start here', ctaLabel: 'Press Play'},
    ],
    'Low Lights, Long Stories',
    [...episodes('1010004', '1010005', '1011003'), ...series('1011', '1010'), ...episodes('1006003')],
    'popular-velmora',
  ),
  brandHome(
    'dunmarch',
    [
      {seriesID: '1013', marketingTag: 'Ghost stories', ctaLabel: 'Climb the Stairs'},
      {episodeID: '1012004', header: 'Dunmarch Field Notes', marketingTag: 'Outdoors', ctaLabel: 'Go Out'},
    ],
    'Boots On',
    [...episodes('1012001', '1012003', '1013002'), ...series('1012', '1013'), ...episodes('1018003')],
    'popular-dunmarch',
  ),
  {
    type: 'home-kids',
    rows: [
      row('home-kids', 3, 'screen_mixedContent', 'For Small Ears', [
        ...series('1026', '1036', '1003'),
        mix('2003'),
        ...episodes('1036002', '1026003', '1003002'),
      ]),
      row('home-kids', 1, 'screen_continueListening', 'Continue Listening'),
      row('home-kids', 0, 'screen_hero', 'Featured', [
        {episodeID: '1003012', header: 'Otter and Owl', marketingTag: 'A new story', ctaLabel: 'Listen'},
        {seriesID: '1026', marketingTag: 'Splash', ctaLabel: 'Meet Button'},
        {seriesID: '1036', marketingTag: 'Goodnight', ctaLabel: 'Open the Atlas'},
      ]),
      row('home-kids', 2, 'screen_newEpisodes', 'New from Your Shows'),
      row('home-kids', 4, 'screen_mixedContent', 'Nearly Bedtime', [...episodes('1036001', '1003010', '1036003', '1003011'), ...series('1036')]),
    ],
  },
]

/** The content of dynamic rows by collection id. The application caches it for a day, or until the user signs out. */
export const dynamicCollections: Record<string, Content[]> = {
  popular: [
    ...series('1002', '1009', '1001', '1007'),
    ...episodes('1024003', '1006006'),
    ...series('1006', '1024', '1003', '1021', '1019', '1023', '1005', '1034', '1010', '1017'),
  ],
  'popular-velmora': [...series('1010', '1011'), ...episodes('1010001', '1010002', '1011002', '1011004')],
  'popular-dunmarch': [...series('1012', '1013'), ...episodes('1012002', '1012005', '1013001', '1013003')],
  'top-shows': series('1002', '1009', '1001', '1007', '1006', '1024', '1003', '1021', '1019', '1023'),
  empty: [],
}
