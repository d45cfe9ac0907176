import {errorText, error as logError, trace} from '#/core/logger/logger'
import {sortByKeyAscending} from '#/data/content/episodeLists'
import type {DiscoveryScreen, DiscoveryScreenRow, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getDiscoveryScreen, listDiscoveryScreens} from '#/data/graphql/documents/discovery'
import {getUserId} from '#/data/session/currentUser'

// Editorial collections, cached by the GraphQL client until the app restarts.

/** All published collections, or null if the request fails. */
export async function getDiscoveryCollection(): Promise<DiscoveryScreen[] | null> {
  try {
    const {data} = await graphqlClient.query<{listDiscoveryScreens?: ModelConnection<DiscoveryScreen> | null}>({query: listDiscoveryScreens})
    return data.listDiscoveryScreens?.items ?? []
  } catch (failure) {
    logError('getDiscoverCollection', {error: errorText(failure)})
    return null
  }
}

export type Collection = {rows: DiscoveryScreenRow[]; title: string; image: string | null}

/** A collection, or null if the request fails. Empty if the ID is unknown. `limit` is the number of cards per row. */
export async function getDiscoveryScreenById({id, limit = 20}: {id: string; limit?: number}): Promise<Collection | null> {
  try {
    const {data} = await graphqlClient.query<{getDiscoveryScreen?: DiscoveryScreen | null}>({
      query: getDiscoveryScreen,
      variables: {id, limit, user: getUserId()},
    })
    if (!data.getDiscoveryScreen) return {rows: [], title: '', image: null}
    const {discoveryScreenRows, title, imageUrl} = data.getDiscoveryScreen
    if (!discoveryScreenRows) throw new Error('The server answered without rows')
    return {rows: discoveryScreenRows.items ?? [], title: title ?? '', image: imageUrl ?? null}
  } catch (failure) {
    logError('getDiscoveryScreenById', {error: errorText(failure)})
    return null
  }
}

/** Sorts by `order`. Items without one come first. */
export const inOrder = <Item extends {id: string; order?: number | null}>(items: readonly Item[], kind: string): Item[] =>
  sortByKeyAscending([...items], ({id, order}) => {
    if (!order) trace(`${kind}: order not defined on ID ${id}`)
    return order ?? 0
  })
