import {error, trace} from '#/core/logger/logger'
import {withFallback} from '#/data/api/failures'
import {isEpisodeComplete} from '#/data/content/progress'
import type {Episode, ModelConnection} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getContinueListeningEpisodes} from '#/data/graphql/documents/screens'
import {getUserId} from '#/data/session/currentUser'
import type {AppThunk} from '../rootReducer'
import {SET_CONTINUE_LISTENING} from '../slices/listeningHistory'

/** The limit of the full query. */
export const CONTINUE_LISTENING_LIMIT = 10000

/** The user's unfinished episodes. Rejects if the query fails. */
async function fetchContinueListeningEpisodes(limit = CONTINUE_LISTENING_LIMIT): Promise<Episode[]> {
  const {data} = await graphqlClient.query<{getContinueListeningCollectionData?: ModelConnection<Episode> | null}>({
    query: getContinueListeningEpisodes,
    variables: {limit, user: getUserId()},
    fetchPolicy: 'network-only',
  })
  if (!data.getContinueListeningCollectionData) throw new Error('The server answered without a list')
  return (data.getContinueListeningCollectionData.items ?? []).filter(episode => !isEpisodeComplete({episode}))
}

/** On the first load, a small query fills the row quickly while the full one is pending. */
export const fetchAndSetContinueListeningEpisodes =
  ({skipHasSetContinueListeningCheck = false, numInitialEpisodes = 5} = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const hasSetList = () => getState().listeningHistory.hasSetContinueListening
    const isFirstLoad = !hasSetList() && !skipHasSetContinueListeningCheck
    if (isFirstLoad) void dispatch(fetchAndSetContinueListeningEpisodes({skipHasSetContinueListeningCheck: true, numInitialEpisodes}))
    const load = async () => {
      const continueListeningEpisodes = await fetchContinueListeningEpisodes(isFirstLoad ? numInitialEpisodes : undefined)
      if (isFirstLoad && hasSetList()) {
        trace('fetchContinueListeningEpisodes small query succeeded, but Continue Listening is already populated - not updating redux')
        return
      }
      dispatch({type: SET_CONTINUE_LISTENING, payload: {continueListeningEpisodes}})
      trace(`fetchContinueListeningEpisodes succeeded, redux updated. Number of episodes: ${continueListeningEpisodes.length}`)
    }
    await withFallback('fetchContinueListeningEpisodes', undefined, load, error)
  }
