import {expect, test} from 'vitest'
import {SCREEN_EPISODE, SCREEN_HOME, SCREEN_LIBRARY_DOWNLOADS, SCREEN_PLAYER, SCREEN_SETTINGS_MAIN} from '#/data/screens'
import {type RootState, rootReducer} from '#/data/store/rootReducer'
import {shouldDisplayOfflineModal} from './rule'

const initial = rootReducer(undefined, {type: 'SET_HAS_CACHED_USER', payload: {hasCachedUser: true}})
const download = (id: string) => ({
  episodeData: {episode: {id}, downloadTime: 0, isAtmosTrack: false, isPenthera: true, isBrimolaPlus: false},
  downloadInfo: {},
})

type Moment = {screen?: string; before?: string; offline?: boolean; user?: string; isInside?: boolean; playing?: string}
const moment = ({screen = SCREEN_HOME, before = SCREEN_HOME, offline = true, user = 'u1', isInside = true, playing = 'stored'}: Moment): RootState => ({
  ...initial,
  startup: {...initial.startup, showAuthenticatedNavigationStack: isInside},
  screen: {...initial.screen, currentScreen: screen, previousScreen: before},
  netInfo: {...initial.netInfo, isOfflineBuffered: offline},
  customer: {...initial.customer, customer: {user}},
  audioPlayer: {...initial.audioPlayer, currentEpisode: {id: playing}},
  downloads: {...initial.downloads, downloadedEpisodes: [download('stored')]},
})

test.each([
  ['shows on the home screen', {}, true],
  ['waits until the loss has lasted', {offline: false}, false],
  ['spares who is not signed in', {user: ''}, false],
  ['waits for the last step of a sign-up, and spares whose session had ended at the start', {isInside: false}, false],
  ['stays away from the downloads', {screen: SCREEN_LIBRARY_DOWNLOADS}, false],
  ['stays away from an episode page', {screen: SCREEN_EPISODE}, false],
  ['stays away from the settings, which work without a network', {screen: SCREEN_SETTINGS_MAIN}, false],
  ['stays away while a download plays', {screen: SCREEN_PLAYER}, false],
  ['shows when the episode would have to stream', {screen: SCREEN_PLAYER, playing: 'far'}, true],
  ['trusts a player opened from the downloads', {screen: SCREEN_PLAYER, before: SCREEN_LIBRARY_DOWNLOADS, playing: 'far'}, false],
])('the offline notice %s', (_promise, when, shows) => expect(shouldDisplayOfflineModal(moment(when))).toBe(shows))
