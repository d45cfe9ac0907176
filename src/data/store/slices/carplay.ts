import type {ActionsOf} from './ActionsOf'

export const CARPLAY_SET_LIST_IMAGE_SIZE = 'CARPLAY_SET_LIST_IMAGE_SIZE'
export const CARPLAY_SET_ALERT_TEMPLATE_PRESENTED = 'CARPLAY_SET_ALERT_TEMPLATE_PRESENTED'
export const CARPLAY_SET_MAXIMUM_LIST_ITEMS = 'CARPLAY_SET_MAXIMUM_LIST_ITEMS'
export const CARPLAY_SET_EPISODE_FOR_REFETCH = 'CARPLAY_SET_EPISODE_FOR_REFETCH'
export const CARPLAY_SET_CARPLAY_CONNECTED = 'CARPLAY_SET_CARPLAY_CONNECTED'

export type EpisodeForRefetch = {episodeID: string; seriesID?: string | null; percentageCompleted: number}

export const initialState = {
  /** Width of list artwork on the head unit, in pixels. */
  imageSize: 200,
  alertTemplateDisplayed: false,
  maximumListItems: 12,
  /** The episode whose rows must be updated with new progress. */
  episodeDataForRefetch: null as EpisodeForRefetch | null,
  connected: false,
}
export type CarplayState = typeof initialState

export type CarplayAction = ActionsOf<{
  [CARPLAY_SET_LIST_IMAGE_SIZE]: {imageSize: number}
  [CARPLAY_SET_ALERT_TEMPLATE_PRESENTED]: {alertTemplateDisplayed: boolean}
  [CARPLAY_SET_MAXIMUM_LIST_ITEMS]: {maximumListItems: number}
  [CARPLAY_SET_EPISODE_FOR_REFETCH]: {episodeDataForRefetch: EpisodeForRefetch | null}
  [CARPLAY_SET_CARPLAY_CONNECTED]: {connected: boolean}
}>
type Dispatch = (action: CarplayAction) => unknown

// Some head units report no limits. The previous ones stay then.
export const setListImageSize = (imageSize?: number | null) => (dispatch: Dispatch) => {
  if (imageSize) dispatch({type: CARPLAY_SET_LIST_IMAGE_SIZE, payload: {imageSize}})
}
export const setMaximumListItems = (maximumListItems?: number | null) => (dispatch: Dispatch) => {
  if (maximumListItems) dispatch({type: CARPLAY_SET_MAXIMUM_LIST_ITEMS, payload: {maximumListItems}})
}
export const setAlertTemplateDisplayed = (alertTemplateDisplayed: boolean) =>
  ({type: CARPLAY_SET_ALERT_TEMPLATE_PRESENTED, payload: {alertTemplateDisplayed}}) as const
export const setEpisodeDataForCarplayRefetch = (episodeDataForRefetch: EpisodeForRefetch | null) =>
  ({type: CARPLAY_SET_EPISODE_FOR_REFETCH, payload: {episodeDataForRefetch}}) as const
export const setCarplayConnected = (connected: boolean) => ({type: CARPLAY_SET_CARPLAY_CONNECTED, payload: {connected}}) as const

export function carplayReducer(state: CarplayState = initialState, action: CarplayAction): CarplayState {
  switch (action.type) {
    case CARPLAY_SET_LIST_IMAGE_SIZE:
    case CARPLAY_SET_ALERT_TEMPLATE_PRESENTED:
    case CARPLAY_SET_MAXIMUM_LIST_ITEMS:
    case CARPLAY_SET_EPISODE_FOR_REFETCH:
    case CARPLAY_SET_CARPLAY_CONNECTED:
      return {...state, ...action.payload}
    default:
      return state
  }
}
