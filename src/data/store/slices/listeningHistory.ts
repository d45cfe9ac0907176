import type {Episode} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const SET_CONTINUE_LISTENING = 'SET_CONTINUE_LISTENING'
export const SET_CURATED_MIX_STORAGE = 'SET_CURATED_MIX_STORAGE'

/** For each unfinished episode, the curated mix it was last played in. */
export type CuratedMixStorage = Readonly<Record<string, {id: string}>>

export const initialState = {
  /** The user's unfinished episodes, in the server's order. */
  continueListeningEpisodes: [] as Episode[],
  hasSetContinueListening: false,
  curatedMixStorage: {} as CuratedMixStorage,
}
export type ListeningHistoryState = typeof initialState

export type ListeningHistoryAction = ActionsOf<{
  [SET_CONTINUE_LISTENING]: {continueListeningEpisodes: Episode[]}
  [SET_CURATED_MIX_STORAGE]: {curatedMixStorage: CuratedMixStorage}
}>

export function listeningHistoryReducer(state: ListeningHistoryState = initialState, action: ListeningHistoryAction): ListeningHistoryState {
  switch (action.type) {
    case SET_CONTINUE_LISTENING:
      return {...state, ...action.payload, hasSetContinueListening: true}
    case SET_CURATED_MIX_STORAGE:
      return {...state, ...action.payload}
    default:
      return state
  }
}
