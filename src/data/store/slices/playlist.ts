import type {PlayerEpisode} from '#/data/content/records'
import type {ActionsOf} from './ActionsOf'

export const SET_PLAYLIST = 'SET_PLAYLIST'
export const SET_PLAYLIST_TYPE = 'SET_PLAYLIST_TYPE'
export const CLEAR_PLAYLIST = 'CLEAR_PLAYLIST'

export const PLAYLIST_TYPE = {NORMAL: 'NORMAL', DOWNLOADS: 'DOWNLOADS', CURATEDMIX: 'CURATEDMIX'} as const
export type PlaylistType = keyof typeof PLAYLIST_TYPE

export const initialState = {
  /** The episodes after the current one, in order. */
  playlistEpisodes: [] as PlayerEpisode[],
  playlistType: 'NORMAL' as PlaylistType,
  curatedMixId: null as string | null,
  /** The show's or the curated mix's title. */
  playlistTitle: '',
  /** The playlist could not be loaded, so an empty list doesn't mean that there is no next episode. */
  hasFailed: false,
}
export type PlaylistState = typeof initialState

export type PlaylistAction = ActionsOf<{
  [SET_PLAYLIST]: Pick<PlaylistState, 'playlistEpisodes' | 'playlistTitle' | 'hasFailed'>
  [SET_PLAYLIST_TYPE]: {playlistType: PlaylistType; curatedMixId: string | null}
  [CLEAR_PLAYLIST]: undefined
}>

export const setPlaylist = ({playlistEpisodes = [], playlistTitle = '', hasFailed = false}: Partial<PlaylistState>) =>
  ({type: SET_PLAYLIST, payload: {playlistEpisodes, playlistTitle, hasFailed}}) as const
export const setPlaylistType = ({playlistType, curatedMixId = null}: {playlistType: PlaylistType; curatedMixId?: string | null}) =>
  ({type: SET_PLAYLIST_TYPE, payload: {playlistType, curatedMixId}}) as const
export const clearPlaylist = () => ({type: CLEAR_PLAYLIST}) as const

export function playlistReducer(state: PlaylistState = initialState, action: PlaylistAction): PlaylistState {
  switch (action.type) {
    case SET_PLAYLIST:
    case SET_PLAYLIST_TYPE:
      return {...state, ...action.payload}
    case CLEAR_PLAYLIST:
      return initialState
    default:
      return state
  }
}
