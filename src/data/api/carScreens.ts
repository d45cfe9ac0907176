import type {Episode, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {fetchCarplayDynamicEpisodes} from '#/data/graphql/documents/cars'
import {getUserId} from '#/data/session/currentUser'

type CarEpisodes = {newEpisodes?: ModelConnection<Episode> | null; continueListening?: ModelConnection<Episode> | null}

/** The user's own rows of a car's home screen. Unlike the other `fetch…` functions, rejects when the request fails. */
export async function fetchNewEpisodesAndContinueListeningEpisodes({limit = 12}: {limit?: number} = {}): Promise<CarEpisodes> {
  const {data} = await graphqlClient.query<CarEpisodes>({
    query: fetchCarplayDynamicEpisodes,
    variables: {limit, user: getUserId()},
    fetchPolicy: 'no-cache',
  })
  return {newEpisodes: data.newEpisodes, continueListening: data.continueListening}
}
