// A page that only loads episodes into the GraphQL cache and reads them, for the signed-in user.

import {connectServices} from '#/core/connectServices'
import {graphqlClient} from '#/data/graphql/client'
import {getEpisodesWithOffset} from '#/data/graphql/documents/shows'
import {getUserId, loadCurrentUser} from '#/data/session/currentUser'

connectServices()

type Result = {searchEpisodes: {items: unknown[]}}

/** Returns the milliseconds from the response with 100 episodes until they have been read from the cache. */
async function readEpisodes(from: number): Promise<number> {
  await loadCurrentUser()
  const variables = {filter: {seriesID: {eq: '1009'}}, sortDirection: 'asc', sortField: 'releaseDate', limit: 100, from, user: getUserId()}
  await graphqlClient.query({query: getEpisodesWithOffset, variables, fetchPolicy: 'network-only'})
  const {data} = await graphqlClient.query<Result>({query: getEpisodesWithOffset, variables})
  const readable = performance.now()
  if (data.searchEpisodes.items.length !== 100) throw new Error('The episodes are missing.')
  await new Promise(resolve => setTimeout(resolve, 100)) // until the browser has added the resource timing entry
  const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  return readable - (requests.findLast(({name}) => name.endsWith('/graphql'))?.responseEnd ?? 0)
}

Object.assign(window, {readEpisodes})
