// A page that only reads episodes, for the listener who is signed in on this phone.

import {connectServices} from '#/core/connectServices'
import {graphqlClient} from '#/data/graphql/client'
import {getEpisodesWithOffset} from '#/data/graphql/documents/shows'
import {getUserId, loadCurrentUser} from '#/data/session/currentUser'

connectServices()

type Answer = {searchEpisodes: {items: unknown[]}}

/** The milliseconds from the arrival of 100 episodes to their reading from the store. */
async function readEpisodes(from: number): Promise<number> {
  await loadCurrentUser()
  const variables = {filter: {seriesID: {eq: '1009'}}, sortDirection: 'asc', sortField: 'releaseDate', limit: 100, from, user: getUserId()}
  await graphqlClient.query({query: getEpisodesWithOffset, variables, fetchPolicy: 'network-only'})
  const {data} = await graphqlClient.query<Answer>({query: getEpisodesWithOffset, variables})
  const readable = performance.now()
  if (data.searchEpisodes.items.length !== 100) throw new Error('The episodes are missing.')
  await new Promise(resolve => setTimeout(resolve, 100)) // the browser is late with its records
  const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  return readable - (requests.findLast(({name}) => name.endsWith('/graphql'))?.responseEnd ?? 0)
}

Object.assign(window, {readEpisodes})
