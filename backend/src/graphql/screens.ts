/*
 * Resolves the app's screens, which nest as screen, rows, collection and items, down to the record
 * behind each card. `Screen` and `UserScreen` read the same catalogue entries but differ in shape:
 * the first returns pages that the client filters by `activeOrder`, the second plain arrays of the
 * active entries. Discovery screens have their own rows, and share the card resolvers in
 * `content`.
 */
import type {Content, DiscoveryRow, DiscoveryScreen, Screen, ScreenItem, ScreenRow} from '../../seed/types.ts'
import {catalogue} from '../catalogue.ts'
import {records} from '../records.ts'
import type {Resolvers} from './context.ts'
import {type Condition, type ListArguments, meets, page, passes} from './lists.ts'

type ActiveOrder = {activeOrder?: {eq?: Condition; beginsWith?: Condition}}

/** Filters rows or items, but does not sort them: the client sorts by `order`. */
function filterActive<T extends {active: number; order: number}>(items: T[], {activeOrder, ...args}: ListArguments & ActiveOrder) {
  // Merges both operators into one set of wanted values, where `eq` wins. `beginsWith: {active:
  // 1}` leaves `order` undefined, which `meets` ignores, so active items of any order pass. With
  // `eq: {active: 1, order: 3}` both must be equal.
  const wanted = {...activeOrder?.beginsWith, ...activeOrder?.eq}
  return page(
    items.filter(item => meets(item.active, {eq: wanted.active}) && meets(item.order, {eq: wanted.order})),
    args,
  )
}

const isActive = ({active}: {active: number}) => active === 1

/** Resolvers for the record that a card shows. */
const content = {
  series: ({seriesID}: Content) => records().series.get(seriesID ?? ''),
  season: ({seasonID}: Content) => records().seasons.get(seasonID ?? ''),
  episode: ({episodeID}: Content) => records().episodes.get(episodeID ?? ''),
  curatedMix: ({curatedMixID}: Content) => catalogue.mixes.get(curatedMixID ?? ''),
}

export const screenResolvers: Resolvers = {
  Query: {
    getScreen: (_, {type}: {type: string}) => catalogue.screens.get(type),
    getUserScreen: (_, {screen}: {screen?: string}) => catalogue.screens.get(screen ?? ''),
    searchContentPages: () => page([], {}),
    getDiscoveryScreen: (_, {id}: {id: string}) => catalogue.discoveryScreens.get(id),
    listDiscoveryScreens: (_, {filter, ...args}: ListArguments) =>
      page(
        [...catalogue.discoveryScreens.values()].filter(screen => passes(screen, filter)),
        args,
      ),
  },
  Screen: {
    contentCollections: (screen: Screen, args: ListArguments & ActiveOrder) => filterActive(screen.rows, args),
  },
  ScreenContentCollection: {
    contentCollection: (row: ScreenRow) => row.collection,
  },
  ContentCollection: {
    contentCollectionItems: (collection: ScreenRow['collection'], args: ListArguments & ActiveOrder) => filterActive(collection.items, args),
  },
  ContentCollectionItem: content,
  UserScreen: {
    // Copies each row to add the type of its screen, since the rows belong to the shared catalogue
    // and must stay unchanged.
    contentCollections: (screen: Screen) => screen.rows.filter(isActive).map(row => ({...row, screenType: screen.type})),
  },
  UserScreenCollection: {
    contentCollectionID: (row: ScreenRow) => row.collection.id,
    contentCollection: (row: ScreenRow) => row.collection,
  },
  UserScreenContentCollection: {
    contentCollectionItems: (collection: ScreenRow['collection']): ScreenItem[] => collection.items.filter(isActive),
  },
  DiscoveryScreen: {
    discoveryScreenRows: (screen: DiscoveryScreen, args: ListArguments) => page(screen.rows, args),
  },
  DiscoveryScreenRow: {
    items: (row: DiscoveryRow, args: ListArguments) => page(row.items, args),
  },
  DiscoveryScreenRowItem: content,
}
