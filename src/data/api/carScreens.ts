import type {Episode, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {fetchCarplayDynamicEpisodes} from '#/data/graphql/documents/screens'
import {getUserId} from '#/data/session/currentUser'
import {logged} from './failures'
import {type CarCollection, fetchCarplayUserScreen} from './rest'

export type CarDynamicContent = {collections: CarCollection[]; newEpisodes: Episode[]; continueListeningEpisodes: Episode[]}

type CarEpisodes = {newEpisodes?: ModelConnection<Episode> | null; continueListening?: ModelConnection<Episode> | null}

export async function fetchNewEpisodesAndContinueListeningEpisodes({limit = 12}: {limit?: number} = {}): Promise<CarEpisodes> {
  const {data} = await graphqlClient.query<CarEpisodes>({
    query: fetchCarplayDynamicEpisodes,
    variables: {limit, user: getUserId()},
    fetchPolicy: 'no-cache',
  })
  return {newEpisodes: data.newEpisodes, continueListening: data.continueListening}
}

/** What the home screen of a car shows. Rejects when the episodes cannot be had. */
export async function refreshCarplayDynamicEpisodes(o: {limit?: number; screenType: string; isEntitled?: boolean}): Promise<CarDynamicContent> {
  const answers = Promise.all([fetchCarplayUserScreen(o), fetchNewEpisodesAndContinueListeningEpisodes(o)])
  const [screen, episodes] = await logged('fetchCarPlayScreen', answers)
  return {
    collections: screen?.contentCollections ?? [],
    newEpisodes: episodes.newEpisodes?.items ?? [],
    continueListeningEpisodes: episodes.continueListening?.items ?? [],
  }
}
