import type {Art} from '../src/artwork/covers.ts'
import {picture} from './addresses.ts'
import {episodeIDs} from './records.ts'
import {shows} from './shows.ts'
import type {Content, DiscoveryRow, DiscoveryScreen} from './types.ts'

// The collections on the search screen.

type Collection = {
  title: string
  description: string
  art: Art
  /** Show ids, most important first. The default rows are built from them. */
  shows: string[]
  rows?: DiscoveryRow[]
  order?: number | null
  cover?: false
  draft?: true
}

const row = (id: string, title: string, order: number | null, contents: Content[], more: Partial<DiscoveryRow> = {}): DiscoveryRow => ({
  id,
  title,
  order,
  rowType: 'ROW',
  logicType: 'EDITORIAL',
  indexType: contents[0]?.episodeID ? 'EPISODES' : 'SHOWS',
  shouldDisplayRanking: false,
  dynamicContentCollectionConfId: null,
  items: contents.map((content, index) => ({id: `${id}-${index + 1}`, ...content})),
  ...more,
})

const episodesOf = (show: string, from: number, to: number): Content[] =>
  Array.from({length: to - from + 1}, (_, index) => ({episodeID: show + String(from + index).padStart(3, '0')}))

/** Rows of shows and of their episodes. */
const standardRows = (id: string, ids: string[]): DiscoveryRow[] => [
  row(
    `${id}-2`,
    'Start with These',
    2,
    shows.flatMap(show => (ids.includes(show.id) ? episodeIDs(show).slice(0, 2) : [])).map(episodeID => ({episodeID})),
    {rowType: 'LIST'},
  ),
  row(
    `${id}-1`,
    'The Shows',
    1,
    ids.map(seriesID => ({seriesID})),
  ),
]

const art = (scene: Art['scene'], colours: Art['colours'][0], face: Art['face']): Art => ({scene, colours: [colours], face})

const collections: Collection[] = [
  {
    title: 'This Month’s Best',
    description: 'What listeners could not keep to themselves.',
    art: art('smallPlanet', 'plum', 'serif'),
    shows: [],
    rows: [
      row(
        '3001-4',
        'Everything We Make',
        4,
        shows.filter(show => !show.productTieIn).map(({id}) => ({seriesID: id})),
      ),
      row(
        '3001-1',
        'Top 40 Episodes',
        1,
        [...episodesOf('1001', 9, 28), ...episodesOf('1002', 1, 12), ...episodesOf('1007', 1, 6), ...episodesOf('1021', 1, 2)],
        {shouldDisplayRanking: true},
      ),
      row('3001-3', 'Worth a Detour', 3, [{seriesID: '1018'}, {seasonID: '1007-1'}, {episodeID: '1020002'}, {curatedMixID: '2002'}], {rowType: 'LIST'}),
      row('3001-2', 'Top Shows', 2, [], {shouldDisplayRanking: true, logicType: 'DYNAMIC', dynamicContentCollectionConfId: 'top-shows'}),
      row('3001-5', 'Live from the Studio', null, []),
    ],
  },
  {title: 'Laugh on the Train', description: 'Quietly, if you can.', art: art('friedEgg', 'citrus', 'grotesque'), shows: ['1021', '1034', '1014', '1009']},
  {
    title: 'Solve It First',
    description: 'The clues are fair and the butler is on holiday.',
    art: art('clock', 'harbour', 'serif'),
    shows: ['1019', '1011', '1001', '1035'],
  },
  {title: 'True Crime', description: 'Closed too soon.', art: art('footprints', 'frost', 'gothic'), shows: ['1007', '1024']},
  {title: 'Asleep by Nine', description: 'For small listeners.', art: art('whale', 'meadow', 'soft'), shows: ['1003', '1026', '1036']},
  {
    title: 'Under Fifteen Minutes',
    description: 'One stop more than you think.',
    art: art('fiveDays', 'lagoon', 'grotesque'),
    shows: ['1002', '1009', '1032', '1026'],
  },
  {title: 'Outdoors', description: 'Bring a coat.', art: art('stones', 'moss', 'gothic'), shows: ['1012', '1018', '1031']},
  {title: 'Long Ago', description: 'And not where you would expect.', art: art('dunes', 'clay', 'serif'), shows: ['1020', '1004', '1025', '1011']},
  {title: 'Can’t Sleep', description: 'Neither can they.', art: art('facade', 'night', 'soft'), shows: ['1005', '1032', '1001'], cover: false},
  {
    title: 'Voices and Vinyl',
    description: 'Music, and what was said between the takes.',
    art: art('record', 'lantern', 'gothic'),
    shows: ['1010', '1011', '1006'],
  },
  {title: 'Money Matters', description: 'Explained over coffee.', art: art('ledger', 'ledger', 'grotesque'), shows: ['1002', '1027']},
  {title: 'Be Kind to Your Knees', description: 'Movement, rest and the right chair.', art: art('ribs', 'peach', 'grotesque'), shows: ['1022', '1017', '1012']},
  {title: 'En español', description: 'Historias para oír despacio.', art: art('blueHour', 'harbour', 'serif'), shows: ['1028', '1035']},
  {
    title: 'Around the World',
    description: 'Eight languages, no dictionary.',
    art: art('breaker', 'lagoon', 'gothic'),
    shows: ['1029', '1030', '1031', '1032', '1033', '1034', '1028'],
  },
  {
    title: 'Who Decides?',
    description: 'Town halls, ballots and the minutes of the last meeting.',
    art: art('townHall', 'frost', 'gothic'),
    shows: ['1016', '1025'],
  },
  {title: 'Talk It Over', description: 'Say it, then stay for what comes next.', art: art('voices', 'ledger', 'soft'), shows: ['1023', '1006', '1015']},
  {
    title: 'Ears Only',
    description: 'Close your eyes. Not while driving.',
    art: art('openWindow', 'peach', 'serif'),
    shows: ['1006', '1001', '1013'],
    order: null,
  },
  {
    title: 'Small Wonders',
    description: 'Science you can pick up and put in a pocket.',
    art: art('pebbles', 'peach', 'grotesque'),
    shows: ['1018', '1009', '1029', '1022'],
  },
  {
    title: 'Ghosts, Politely',
    description: 'Nobody screams. That is the frightening part.',
    art: art('beacon', 'harbour', 'gothic'),
    shows: ['1013', '1001', '1035'],
  },
  {title: 'Second Chances', description: 'It was over, and then it wasn’t.', art: art('lanes', 'clay', 'gothic'), shows: ['1017', '1015', '1027']},
  {title: 'At the Table', description: 'Cooks, crumbs and confessions.', art: art('table', 'moss', 'serif'), shows: ['1030', '1021', '1006']},
  {title: 'One Cup Long', description: 'Short enough that it stays warm.', art: art('tea', 'citrus', 'soft'), shows: ['1034', '1032', '1002']},
  {title: 'Summer Reading, Aloud', description: 'Not finished yet.', art: art('meadow', 'citrus', 'serif'), shows: ['1001'], draft: true},
]

export const discoveryArt = new Map<string, {title: string; art: Art}>()

export const discoveryScreens = collections.map(({title, description, art, shows, rows, order, cover, draft}, index): DiscoveryScreen => {
  const id = String(3001 + index)
  discoveryArt.set(id, {title, art})
  const [coverImage, header] = [picture('cover', id, 1074), picture('header', id, 1290)]
  return {
    id,
    title,
    description,
    status: draft ? 'draft' : 'published',
    order: order === undefined ? index + 1 : order,
    coverImageUrl: cover === false ? null : coverImage,
    coverImageInternalUrl: cover === false ? null : coverImage,
    imageUrl: header,
    imageInternalUrl: header,
    rows: rows ?? standardRows(id, shows),
  }
})
