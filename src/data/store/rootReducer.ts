import {combineReducers} from 'redux'
import type {ThunkDispatch} from 'redux-thunk'
import {clearedOnSignOut, keptOnDevice} from './ownership'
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

// Each slice declares whether a sign-out resets it, and which of its fields stay nevertheless.
const slices = {
  appMode: clearedOnSignOut(appModeReducer, 'enabled'),
  audioPlayer: clearedOnSignOut(audioReducer, 'isRestrictedBattery', 'playerInitialized', 'playerReady', 'speed', 'spatialAudioEnabled'),
  customer: clearedOnSignOut(customerReducer, 'userAgent'),
  downloads: clearedOnSignOut(downloadsReducer, 'enginePaused'),
  screen: keptOnDevice(screenReducer),
  search: clearedOnSignOut(searchHistoryReducer),
  settings: clearedOnSignOut(settingsReducer),
  sort: keptOnDevice(sortReducer),
  episodeList: clearedOnSignOut(episodeListReducer),
  favoritesList: clearedOnSignOut(favoritesReducer),
  carplay: clearedOnSignOut(carplayReducer, 'imageSize', 'maximumListItems', 'alertTemplateDisplayed', 'connected'),
  wordmark: clearedOnSignOut(wordmarkReducer, 'region', 'regionEnabledModes'),
  chromecast: clearedOnSignOut(chromecastReducer, 'client', 'connected'),
  media: clearedOnSignOut(mediaReducer, 'isAirplay', 'hasAttachedToAndroidAuto'),
  thirdParty: clearedOnSignOut(thirdPartyReducer),
  listeningHistory: clearedOnSignOut(listeningHistoryReducer),
  netInfo: keptOnDevice(netInfoReducer),
  config: keptOnDevice(configReducer),
  modal: clearedOnSignOut(modalReducer),
  brazeContentCards: clearedOnSignOut(brazeContentCardsReducer),
  startup: clearedOnSignOut(startupReducer, 'isSplashComplete', 'oneTrustInitialized', 'showTokenRefreshFailedMessage'),
  playlist: clearedOnSignOut(playlistReducer),
} satisfies Record<string, {owner: 'user' | 'device'}>

export const rootReducer = combineReducers(slices)

export type RootState = ReturnType<typeof rootReducer>
export type AppAction = Parameters<typeof rootReducer>[1]
export type AppDispatch = ThunkDispatch<RootState, undefined, AppAction>
/** `Result` is the return type of the dispatched thunk. */
export type AppThunk<Result = void> = (dispatch: AppDispatch, getState: () => RootState) => Result
