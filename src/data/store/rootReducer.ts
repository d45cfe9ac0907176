import {combineReducers} from 'redux'
import type {ThunkDispatch} from 'redux-thunk'
import {appModeReducer} from './slices/appMode'
import {audioReducer} from './slices/audioPlayer'
import {brazeContentCardsReducer} from './slices/brazeContentCards'
import {carplayReducer} from './slices/carplay'
import {chromecastReducer} from './slices/chromecast'
import {configReducer} from './slices/config'
import {customerReducer} from './slices/customer'
import {downloadsReducer} from './slices/downloads'
import {episodeListReducer} from './slices/episodeList'
import {favoritesReducer} from './slices/favoritesList'
import {listeningHistoryReducer} from './slices/listeningHistory'
import {mediaReducer} from './slices/media'
import {modalReducer} from './slices/modal'
import {netInfoReducer} from './slices/netInfo'
import {playlistReducer} from './slices/playlist'
import {screenReducer} from './slices/screen'
import {searchHistoryReducer} from './slices/search'
import {settingsReducer} from './slices/settings'
import {sortReducer} from './slices/sort'
import {startupReducer} from './slices/startup'
import {thirdPartyReducer} from './slices/thirdParty'
import {wordmarkReducer} from './slices/wordmark'

export const rootReducer = combineReducers({
  appMode: appModeReducer,
  audioPlayer: audioReducer,
  customer: customerReducer,
  downloads: downloadsReducer,
  screen: screenReducer,
  search: searchHistoryReducer,
  settings: settingsReducer,
  sort: sortReducer,
  episodeList: episodeListReducer,
  favoritesList: favoritesReducer,
  carplay: carplayReducer,
  wordmark: wordmarkReducer,
  chromecast: chromecastReducer,
  media: mediaReducer,
  thirdParty: thirdPartyReducer,
  listeningHistory: listeningHistoryReducer,
  netInfo: netInfoReducer,
  config: configReducer,
  modal: modalReducer,
  brazeContentCards: brazeContentCardsReducer,
  startup: startupReducer,
  playlist: playlistReducer,
})

export type RootState = ReturnType<typeof rootReducer>
export type AppAction = Parameters<typeof rootReducer>[1]
export type AppDispatch = ThunkDispatch<RootState, undefined, AppAction>
/** Work that reads and changes the store. Give the result's type where there is one: `AsyncAction<Promise<boolean>>`. */
export type AsyncAction<Result = Promise<void>> = (dispatch: AppDispatch, getState: () => RootState) => Result
