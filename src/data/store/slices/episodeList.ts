import type {Episode} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const SET_EPISODES = 'SET_EPISODES'
export const SET_COMPLETED_EPISODE = 'SET_COMPLETED_EPISODE'
export const REMOVE_COMPLETED_EPISODE = 'REMOVE_COMPLETED_EPISODE'
export const SET_EXTRAS_EPISODES = 'SET_EXTRAS_EPISODES'

export type EpisodesById = Readonly<Record<string, Episode>>

/** The user's progress since the app started, which the server's listening history may not contain yet. */
export const initialEpisodeListViewState = {
  /** Episodes that were played, each with the last saved progress. */
  episodes: {} as EpisodesById,
  completedEpisodes: {} as EpisodesById,
  extrasEpisodes: {} as EpisodesById,
}
export type EpisodeListState = typeof initialEpisodeListViewState

export type EpisodeListAction = ActionsOf<{
  [SET_EPISODES]: {episode: Episode}
  [SET_COMPLETED_EPISODE]: {completedEpisode: Episode}
  [REMOVE_COMPLETED_EPISODE]: {completedEpisode: Pick<Episode, 'id'>}
  [SET_EXTRAS_EPISODES]: {extrasEpisodes: EpisodesById}
}>

export const removeCompletedEpisode = (completedEpisode: Pick<Episode, 'id'>) => ({type: REMOVE_COMPLETED_EPISODE, payload: {completedEpisode}}) as const

export function episodeListReducer(state: EpisodeListState = initialEpisodeListViewState, action: EpisodeListAction): EpisodeListState {
  switch (action.type) {
    case SET_EPISODES: {
      const {episode} = action.payload
      return {...state, episodes: {...state.episodes, [episode.id]: episode}}
    }
    case SET_COMPLETED_EPISODE: {
      const {completedEpisode} = action.payload
      return {...state, completedEpisodes: {...state.completedEpisodes, [completedEpisode.id]: completedEpisode}}
    }
    case REMOVE_COMPLETED_EPISODE: {
      const {[action.payload.completedEpisode.id]: _removed, ...completedEpisodes} = state.completedEpisodes
      return {...state, completedEpisodes}
    }
    case SET_EXTRAS_EPISODES:
      return {...state, ...action.payload}
    default:
      return state
  }
}
