import type {SortSettings} from '#/data/content/episodeLists'
import type {ActionsOf} from './ActionsOf'

export const REHYDRATE_SORT = 'REHYDRATE_SORT'
export const SET_SORT = 'SET_SORT'

export const initialState = {sortSettings: {} as SortSettings}
export type SortState = typeof initialState

export type SortAction = ActionsOf<{
  [REHYDRATE_SORT]: {sortSettings: SortSettings}
  [SET_SORT]: {sortSettings: SortSettings}
}>

export const rehydrateSort = (sortSettings: SortSettings) => ({type: REHYDRATE_SORT, payload: {sortSettings}}) as const
/** Only needs the changed entries. */
export const setSort = (sortSettings: SortSettings) => ({type: SET_SORT, payload: {sortSettings}}) as const

export function sortReducer(state: SortState = initialState, action: SortAction): SortState {
  switch (action.type) {
    case REHYDRATE_SORT:
      return {sortSettings: action.payload.sortSettings}
    case SET_SORT:
      return {sortSettings: {...state.sortSettings, ...action.payload.sortSettings}}
    default:
      return state
  }
}

export const selectSort = (state: {sort: SortState}) => state.sort.sortSettings
