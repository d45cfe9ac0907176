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
  ['is shown on the home screen', {}, true],
  ['waits until the network has been lost for a while', {offline: false}, false],
  ['is not shown without a signed-in user', {user: ''}, false],
  ['is not shown on the signed-out screens, such as the last steps of a sign-up', {isInside: false}, false],
  ['is not shown on the downloads', {screen: SCREEN_LIBRARY_DOWNLOADS}, false],
  ['is not shown on an episode page', {screen: SCREEN_EPISODE}, false],
  ['is not shown on the settings, which work offline', {screen: SCREEN_SETTINGS_MAIN}, false],
  ['is not shown while a download plays', {screen: SCREEN_PLAYER}, false],
  ['is shown when the current episode would have to be streamed', {screen: SCREEN_PLAYER, playing: 'far'}, true],
  ['is not shown on a player opened from the downloads', {screen: SCREEN_PLAYER, before: SCREEN_LIBRARY_DOWNLOADS, playing: 'far'}, false],
])('the offline notice %s', (_title, when, shows) => expect(shouldDisplayOfflineModal(moment(when))).toBe(shows))
