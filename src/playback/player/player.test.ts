import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {ATMOS_INFO_MODAL_KEY, OFFLINE_MODAL_KEY, RESTRICTED_BATTERY_MODAL_KEY, SLEEPTIMER_MODAL_KEY} from '#/core/names/modalKeys'
import {LOADING_FLOW_UI_STATE_READY, TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import type {Episode} from '#/data/content/records'
import {setModal} from '#/data/modal/modal'
import {putSearchHistory} from '#/data/search/searchHistory'
import {clearUser} from '#/data/session/clearUser'
import {SET_APPMODE} from '#/data/store/slices/appMode'
import {AUDIOPLAYER_SET_SLEEP_TIMER, setIsRestrictedBattery} from '#/data/store/slices/audioPlayer'
import {setConfig} from '#/data/store/slices/config'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {DOWNLOADS_SET_DOWNLOADED_EPISODES, setDownloadInProgress} from '#/data/store/slices/downloads'
import {setAndroidAutoEvent, setHasAttachedToAndroidAuto} from '#/data/store/slices/media'
import {setIsConnectedAndInternetReachable, setNetworkType} from '#/data/store/slices/netInfo'
import {SCREEN_SET_APP_STATE} from '#/data/store/slices/screen'
import {DEFAULT_SETTINGS, SETTINGS_SET_ACCOUNT_SETTINGS} from '#/data/store/slices/settings'
import {setToastRenderer} from '#/design/toasts/showToast'
import {setPlayerVisibility} from '#/navigation/playerVisibility'
import {alerts} from '#/platform/alerts/alerts'
import {devices} from '#/platform/devices/devices'
import {PlayerControl} from '#/platform/player/playerControl'
import {downloadsOf, fakePlayer, fakeServer, resetDevice} from '#/testing/fakeWorld'
import {pause, reset} from './commands'
import {navigateToPlayerWithDownloadedEpisode, navigateToPlayerWithEpisode, navigateToPlayerWithEpisodeId} from './entry'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {media} from './media'
import {play} from './play'
import {showPlaybackErrorAlert} from './playerState'
import {syncListeningHistory} from './progress/historyQueue'
import {catchUpWithOtherDevices} from './progress/position'
import {applyModeToPlayer} from './progress/recentEpisode'
import {onSubscribeToBrimola, onToggleAtmos, reloadEpisode, resetEpisode} from './reload'
import {skipToNextTrack} from './stateMachine'

let server: ReturnType<typeof fakeServer>
let player: ReturnType<typeof fakePlayer>

beforeEach(async () => {
  await resetDevice()
  server = fakeServer()
  player = fakePlayer()
})
afterEach(async () => {
  await player.dispatch(reset())
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  devices?.phone.set({os: 'android'})
})

/** What is playing, shown and queued. */
function scene() {
  const {audioPlayer, playlist} = player.getState()
  const sounds = player.element.isPlaying ? player.element.source : null
  return {sounds, shown: audioPlayer.currentEpisode?.id, queue: playlist.playlistEpisodes.map(({id}) => id)}
}
const isReady = () => player.getState().audioPlayer.loadingFlowUIState === LOADING_FLOW_UI_STATE_READY

async function open(episode: EpisodeToLoad, seconds = 0) {
  await player.dispatch(setCurrentEpisode({autoPlayOnLoad: true, ...episode}))
  await expect.poll(isReady).toBe(true)
  if (seconds) player.playTo(seconds)
}

test.each([
  ['the first response arrives last', [60, 5, 20]],
  ['the responses arrive in order', [5, 20, 40]],
  ['the newest response arrives first', [40, 60, 5]],
])('after opening one episode, another and the first again, player, screen and queue match: %s', async (_title, delays) => {
  server.delays = delays
  for (const episodeID of ['a', 'b', 'a']) void player.dispatch(setCurrentEpisode({episodeID, autoPlayOnLoad: true}))
  await expect.poll(scene).toEqual({sounds: 'a.mp3', shown: 'a', queue: ['b', 'c']})
  await new Promise(resolve => setTimeout(resolve, 80))
  expect(scene()).toEqual({sounds: 'a.mp3', shown: 'a', queue: ['b', 'c']})
  expect(player.getState().audioPlayer).toMatchObject({
    loadingSessionsInProgress: [],
    isLoadingTrack: false,
  })
})

test('the latest of two pressed episodes opens, even if fetching the first takes longer', async () => {
  server.delays = [40, 0]
  for (const episodeID of ['a', 'b']) void player.dispatch(navigateToPlayerWithEpisodeId({episodeID}))
  await new Promise(resolve => setTimeout(resolve, 80))
  await expect.poll(scene).toMatchObject({sounds: 'b.mp3', shown: 'b'})
})

test('video is only loaded for users who may watch it, and playback continues when that changes', async () => {
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: 'a.mp3'}}, {url: {url: 'a.m3u8', featureName: 'video'}}]})
  const setWifiOnly = (videoWifiOnly: boolean) =>
    player.dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings: {...DEFAULT_SETTINGS, videoWifiOnly}}})
  await open({episodeID: 'a'}, 600)
  expect(scene()).toMatchObject({sounds: 'a.mp3'})

  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  player.dispatch(setNetworkType('cellular'))
  setWifiOnly(true)
  await player.dispatch(resetEpisode())
  expect(scene()).toMatchObject({sounds: 'a.mp3'})

  setWifiOnly(false)
  await player.dispatch(resetEpisode())
  await expect.poll(scene).toMatchObject({sounds: 'a.m3u8'})
  expect(player.getState().audioPlayer.position).toBe(600)

  player.dispatch(setConfig({video: {...player.getState().config.video, enabled: false}}))
  await player.dispatch(resetEpisode())
  await expect.poll(scene).toMatchObject({sounds: 'a.mp3'})
})

test('a video that streams although its audio is downloaded stays a video when it is reloaded, except offline', async () => {
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: 'a.mp3'}}, {url: {url: 'a.m3u8', featureName: 'video'}}]})
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  await open({episodeID: 'a'})
  const {type, payload} = downloadsOf(server.episodes.slice(0, 1))
  player.dispatch({type, payload: {downloadedEpisodes: payload.downloadedEpisodes.map(item => ({...item, audioPlusPath: '/a.mp3'}))}})
  const reload = async () => {
    await player.dispatch(reloadEpisode())
    return player.element.source
  }
  expect(await reload()).toBe('a.m3u8')
  player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: false}))
  expect(await reload()).toBe('/a.mp3')
})

test('an episode opened before the user’s tier is known switches to video once it is', async () => {
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: 'a.mp3'}}, {url: {url: 'a.m3u8', featureName: 'video'}}]})
  player.element.trackDelay = 20
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.getState().audioPlayer.mediaTypePlaying, {interval: 1}).toBe('audio')
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  await player.dispatch(onSubscribeToBrimola())
  await expect.poll(scene).toMatchObject({sounds: 'a.m3u8'})
})

test('a downloaded episode plays without waiting for a running download', async () => {
  const [episode] = server.episodes
  if (!episode) return
  const episodeData = {episode, downloadTime: 0, isAtmosTrack: false, isPenthera: false, isBrimolaPlus: false}
  player.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [{episodeData, audioPath: '/a.mp3'}]}})
  player.dispatch(setDownloadInProgress('b', true))
  await player.dispatch(navigateToPlayerWithDownloadedEpisode({episode}))
  await expect.poll(scene, {timeout: 1000}).toMatchObject({sounds: '/a.mp3'})
})

test('pressing play works while the episode is still being loaded into the player', async () => {
  const {createTrack} = PlayerControl
  vi.spyOn(PlayerControl, 'createTrack').mockImplementationOnce(async track => {
    await player.dispatch(media()).play()
    return createTrack(track)
  })
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: false}))
  await expect.poll(scene).toMatchObject({sounds: 'a.mp3'})
})

/** Opens an episode whose duration is known before the user's position is. Returns a function that lets the server respond with the position. */
async function openWithoutPosition() {
  let sendPosition = () => {}
  server.progress['ann-a'] = 50
  server.delays = [new Promise(resolve => (sendPosition = resolve))]
  void player.dispatch(setCurrentEpisode({episode: server.episodes[0], autoPlayOnLoad: true}))
  await expect.poll(() => player.getState().audioPlayer.duration, {interval: 1}).toBe(1800)
  return sendPosition
}

test('pressing play again while the position is being fetched does not play from the beginning', async () => {
  const sendPosition = await openWithoutPosition()
  await player.dispatch(media()).play()
  expect(player.element.isPlaying).toBe(false)
  sendPosition()
  await expect.poll(() => player.element).toMatchObject({isPlaying: true, position: 900})
})

test('an episode that is paused while it loads stays paused, at the user’s position', async () => {
  const sendPosition = await openWithoutPosition()
  await player.dispatch(media()).pause()
  sendPosition()
  await expect.poll(isReady).toBe(true)
  expect(player.element).toMatchObject({isPlaying: false, position: 900})

  server.delays = [20]
  const opening = player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  await player.dispatch(media()).pause()
  await opening
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  expect(player.element.isPlaying).toBe(false)
})

test('a skip while the position is being fetched continues from that position', async () => {
  const sendPosition = await openWithoutPosition()
  player.dispatch(media()).skipForward()
  sendPosition()
  await expect.poll(() => player.element).toMatchObject({isPlaying: true, position: 930})
})

test('seeking while the position is being fetched overrides that position', async () => {
  const sendPosition = await openWithoutPosition()
  server.refused = ['SetListeningHistories']
  player.dispatch(media()).seek(300)
  sendPosition()
  await expect.poll(() => player.element.isPlaying).toBe(true)
  expect(player.element.position).toBe(300)
})

test('signing out while an episode is being fetched shows no error', async () => {
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  server.delays = [20]
  server.isBroken = true
  const pressing = player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  await player.dispatch(clearUser())
  await pressing
  expect(alert).not.toHaveBeenCalled()
})

test('opening a plus episode without the plus tier shows a toast and does not interrupt playback', async () => {
  const toasts: string[] = []
  const stopRendering = setToastRenderer(({text}) => toasts.push(text))
  Object.assign(server.episodes[1] ?? {}, {media: []})
  await open({episodeID: 'a'}, 900)
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  await player.dispatch(setCurrentEpisode({episodeID: 'b'}))
  stopRendering()
  expect(toasts).toEqual(['This episode is for Brimola+ listeners.'])
  expect(scene()).toMatchObject({sounds: 'a.mp3', shown: 'a'})
  expect(player.getState().audioPlayer).toMatchObject({paused: false, playerVisible: false, loadingFlowUIState: LOADING_FLOW_UI_STATE_READY})
})

test('episodes downloaded with the plus tier still play after it ends, wherever they are opened from', async () => {
  const [episode] = server.episodes
  if (!episode) return
  episode.media = []
  const episodeData = {episode, downloadTime: 0, isAtmosTrack: false, isPenthera: false, isBrimolaPlus: true}
  player.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [{episodeData, audioPath: '/a.mp3'}]}})
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  await expect.poll(scene).toMatchObject({sounds: '/a.mp3'})
})

test.each([
  ['the whole episode', () => navigateToPlayerWithEpisode({episode: server.episodes[1] as Episode})],
  ['only its ID', () => navigateToPlayerWithEpisodeId({episodeID: 'b'})],
])('opening an episode offline, given %s, shows the offline dialog and does not interrupt playback', async (_title, press) => {
  await open({episodeID: 'a'}, 900)
  player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: false}))
  await player.dispatch(press())
  expect(scene()).toMatchObject({sounds: 'a.mp3', shown: 'a'})
  expect(Object.keys(player.getState().modal.modals)).toEqual([OFFLINE_MODAL_KEY])
})

test.each([
  ['no longer exists', 'z', []],
  ['cannot be fetched', 'a', ['a']],
])('a recent search whose episode %s is only removed if the episode no longer exists', async (_title, id, expected) => {
  server.isBroken = id === 'a'
  vi.spyOn(alerts, 'show').mockImplementation((_title, _message, buttons) => buttons?.[0]?.onPress?.())
  player.dispatch(putSearchHistory({resultType: 'episode', id, title: 'Harbour', image: 1}))
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: id}))
  expect(player.getState().search.searchHistory.map(({data}) => data.id)).toEqual(expected)
})

test('on iOS downloads pause while an episode loads, not when it cannot be fetched, and always resume', async () => {
  vi.spyOn(alerts, 'show').mockReturnValue()
  devices?.phone.set({os: 'ios'})
  player.dispatch(setDownloadInProgress('z', true))
  const arePaused = () => player.getState().downloads.enginePaused
  server.isBroken = true
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  expect(arePaused()).toBe(false)

  server.isBroken = false
  player.element.refusesNext = true
  vi.useFakeTimers()
  void player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  await vi.advanceTimersByTimeAsync(1000)
  expect(arePaused()).toBe(true)
  // On iOS nothing else resumes them when the user returns to the app.
  player.dispatch({type: SCREEN_SET_APP_STATE, payload: {appState: 'background'}})
  await vi.advanceTimersByTimeAsync(30_000)
  expect(arePaused()).toBe(false)
})

test.each([
  ['pausing', () => player.dispatch(pause())],
  ['signing out', () => player.dispatch(clearUser(async () => undefined))],
])('%s while buffering saves the position and stops the progress timer', async (_title, stop) => {
  await open({episodeID: 'a'}, 720)
  void player.report('buffering')
  await stop()
  await expect.poll(() => server.progress['ann-a']).toBe(40)
  expect(player.getState().audioPlayer.progressTimer).toBeNull()
})

test.each([
  ['seeking while paused', async () => [await player.dispatch(pause()), player.dispatch(media()).seek(900)], 50],
  ['skipping during playback', () => player.dispatch(media()).skipForward(), 41.67],
])('%s saves the new position at once', async (_title, act, expected) => {
  await open({episodeID: 'a'}, 720)
  await act()
  await expect.poll(() => server.progress['ann-a']).toBe(expected)
})

test('the position of an episode that was loaded but never played is not saved', async () => {
  server.progress['ann-a'] = 40
  await open({episodeID: 'a', autoPlayOnLoad: false})
  server.progress['ann-a'] = 80
  await open({episodeID: 'b'})
  expect(server.saves).toEqual([])
})

function playElsewhere(percentage: number) {
  server.progress['ann-a'] = percentage
  server.dates['ann-a'] = new Date(Date.now() - 60_000).toISOString()
}

test.each<[string, () => unknown, number, before?: number]>([
  ['a paused episode moves there', () => player.dispatch(catchUpWithOtherDevices()), 1440],
  ['an episode played from the lock screen moves there', () => PlayerControl.play(), 1440],
  ['so does one that was new when it was loaded', () => PlayerControl.play(), 1440, 0],
  ['a skip is relative to it', () => player.dispatch(media()).skipBackward(), 1425],
  ['so are several, if the response takes long', () => [1, 2, 3].map(() => player.dispatch(media()).skipForward()), 1530],
  ['an episode that is reloaded before the response arrives moves there too', () => [PlayerControl.play(), player.dispatch(reloadEpisode())], 1440],
  [
    'a skip counts, even if the user has skipped by the same interval there',
    () => {
      server.progress['ann-a'] = 41.67
      player.dispatch(media()).skipForward()
    },
    780,
  ],
  ['a drag wins', () => [PlayerControl.play(), player.dispatch(media()).seek(300)], 300],
])('the user has played on another device: %s', async (_title, act, expected, before = 40) => {
  if (before) server.progress['ann-a'] = before
  await open({episodeID: 'a', autoPlayOnLoad: false})
  vi.useFakeTimers({toFake: ['Date'], now: Date.now() + 3_600_000})
  playElsewhere(80)
  server.delays = [50]
  await act()
  await new Promise(resolve => setTimeout(resolve, 100))
  await expect.poll(() => player.element.position).toBe(expected)
  await player.dispatch(media()).pause()
  await expect.poll(() => server.progress['ann-a']).toBeCloseTo(expected / 18, 1)
})

test.each<[string, {online: boolean[]; between?: () => void}, number]>([
  ['add up', {online: [true, true]}, 41],
  ['also add up if the phone was offline at first', {online: [false, true]}, 41],
  ['do not replace what another device has played in between', {online: [true, false], between: () => playElsewhere(80)}, 80],
])('two plays of nine seconds %s', async (_title, {online, between}, expected) => {
  const setOnline = (isOnline = true) => player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: isOnline}))
  server.progress['ann-a'] = 40
  await open({episodeID: 'a', autoPlayOnLoad: false})
  for (const [index, second] of [729, 738].entries()) {
    vi.useFakeTimers({toFake: ['Date'], now: Date.now() + 3_600_000})
    if (index === 1) between?.()
    setOnline(online[index])
    await PlayerControl.play()
    await new Promise(resolve => setTimeout(resolve, 10))
    player.playTo(second)
    await player.dispatch(media()).pause()
  }
  setOnline()
  await syncListeningHistory()
  expect(server.progress['ann-a']).toBe(expected)
})

test('an episode that could not be loaded resumes at the newest position when it is played hours later', async () => {
  server.progress['ann-a'] = 40
  player.element.refusesNext = true
  await open({episodeID: 'a', autoPlayOnLoad: false})
  vi.useFakeTimers({toFake: ['Date'], now: Date.now() + 3_600_000})
  playElsewhere(80)
  await player.dispatch(media()).play()
  await expect.poll(() => player.element.position).toBe(1440)
})

test('what was played offline is saved, even if the user pauses right after the network is back', async () => {
  const setOnline = (isOnline: boolean) => player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: isOnline}))
  server.progress['ann-a'] = 40
  await open({episodeID: 'a', autoPlayOnLoad: false})
  vi.useFakeTimers({toFake: ['Date'], now: Date.now() + 3_600_000})
  setOnline(false)
  await PlayerControl.play()
  await new Promise(resolve => setTimeout(resolve, 10))
  for (const second of [729, 738]) player.playTo(second)
  setOnline(true)
  await player.dispatch(catchUpWithOtherDevices())
  await player.dispatch(media()).pause()
  await expect.poll(() => server.progress['ann-a']).toBe(41)
})

test('after a restart, what is played of a download while the server does not answer is saved later', async () => {
  const saved = {percentageCompleted: 40, updatedAt: new Date(Date.now() - 60_000).toISOString()}
  const episode = {...server.episodes[0], listeningHistory: {items: [saved]}} as Episode
  server.progress['ann-a'] = 40
  server.dates['ann-a'] = new Date(Date.parse(saved.updatedAt) + 150).toISOString() // when it arrived there
  server.refused = ['ListeningHistoryByUserAndEpisodeMinimal']
  await open({episode}, 729)
  player.playTo(738)
  await open({episodeID: 'b'})
  await syncListeningHistory()
  expect(server.progress['ann-a']).toBe(41)
})

test('on iOS, pausing right after a skip stays paused', async () => {
  devices?.phone.set({os: 'ios'})
  await open({episodeID: 'a'}, 60)
  vi.useFakeTimers()
  const {skipForward, pause} = player.dispatch(media())
  skipForward(true)
  await pause()
  await vi.advanceTimersByTimeAsync(1000)
  expect(player.element).toMatchObject({isPlaying: false, position: 90})
})

test('on iOS, where each skip pauses playback, it resumes after the last skip', async () => {
  devices?.phone.set({os: 'ios'})
  await open({episodeID: 'a'}, 60)
  vi.useFakeTimers()
  const {skipForward, pause} = player.dispatch(media())
  const skip = async (wasPlaying: boolean) => {
    skipForward(wasPlaying)
    await vi.advanceTimersByTimeAsync(400)
    player.element.isPlaying = false
    await player.report('paused')
  }
  await skip(true)
  await skip(false)
  await vi.advanceTimersByTimeAsync(400)
  expect(player.element).toMatchObject({isPlaying: true, position: 120})
  await pause()
  await skip(false)
  await vi.advanceTimersByTimeAsync(1000)
  expect(player.element).toMatchObject({isPlaying: false, position: 150})
})

test('taking off the headphones keeps the position and the sleep timer', async () => {
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: 'a.mp3'}}, {url: {url: 'a.m3u8', featureName: 'atmos'}}]})
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  await open({episodeID: 'a'}, 600)
  player.dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: 5, sleepTimerExpiration: Date.now() + 300_000}})
  await player.dispatch(onToggleAtmos())
  await expect.poll(isReady).toBe(true)
  expect(player.element).toMatchObject({isPlaying: false, position: 600})
  expect(player.getState().audioPlayer.sleepTimerValue).toBe(5)
})

test('a sleep timer that expired while paused does not stop playback started from the lock screen', async () => {
  await open({episodeID: 'a'}, 60)
  await player.dispatch(pause())
  player.dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: 5, sleepTimerExpiration: Date.now() - 1}})
  await PlayerControl.play()
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(player.element.isPlaying).toBe(true)
})

test('switching episodes saves the position, and returning resumes there', async () => {
  await open({episodeID: 'a'}, 900)
  await open({episodeID: 'b'})
  await expect.poll(() => server.progress).toEqual({'ann-a': 50})
  await open({episodeID: 'a'})
  expect(player.element.position).toBe(900)
})

test('an episode that is replaced before it was loaded keeps its saved progress', async () => {
  server.progress['ann-b'] = 70
  await open({episodeID: 'a'}, 900)
  player.element.trackDelay = 20
  void player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: true}))
  await expect.poll(() => scene().shown, {interval: 1}).toBe('b')
  await open({episodeID: 'c'})
  expect(server.progress).toEqual({'ann-a': 50, 'ann-b': 70})
})

const openAnother = () => player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: true}))
test('with restricted battery usage on Android, the first play shows a warning and the second one plays; in a car it plays at once', async () => {
  player.dispatch(setIsRestrictedBattery({isRestrictedBattery: true}))
  player.dispatch(setAndroidAutoEvent({event: EVENTS.PLAYER_ONLOAD}))
  await open({episodeID: 'b'})
  await expect.poll(() => player.element.isPlaying).toBe(true)
  player.dispatch(setHasAttachedToAndroidAuto(false))
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  expect(player.element.isPlaying).toBe(true)
  await open({episodeID: 'a'})
  await expect.poll(() => Object.keys(player.getState().modal.modals)).toEqual([RESTRICTED_BATTERY_MODAL_KEY])
  expect(player.element.isPlaying).toBe(false)
  await player.dispatch(play({manual: true}))
  expect(player.element.isPlaying).toBe(true)
})

test('a duration that arrives after switching episodes is not applied to the new one', async () => {
  server.progress['ann-b'] = 50
  player.element.metadataDelay = 30
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.element.source, {interval: 1}).toBe('a.mp3')
  Object.assign(player.element, {metadataDelay: 2, trackDelay: 60})
  await open({episodeID: 'b'})
  await expect.poll(() => player.element).toMatchObject({source: 'b.mp3', position: 900, isPlaying: true})
})

test.each([
  [
    'the media server rejected the track',
    () => {
      player.element.refusesNext = true
      return openAnother()
    },
    {shown: 'b', sounds: 'b.mp3', position: 0},
  ],
  [
    'the server stopped responding',
    () => {
      server.isBroken = true
      return openAnother()
    },
    {shown: 'a', sounds: 'a.mp3', position: 900},
  ],
  [
    'the stream was interrupted',
    () => {
      player.element.isPlaying = false
      player.dispatch(showPlaybackErrorAlert())
    },
    {shown: 'a', sounds: 'a.mp3', position: 900},
  ],
])('after %s, playback stops and pressing play recovers', async (_title, breakIt, expected) => {
  await open({episodeID: 'a'}, 900)
  await breakIt()
  expect(player.element.isPlaying).toBe(false)
  expect(player.getState().audioPlayer).toMatchObject({loadingFlowUIState: LOADING_FLOW_UI_STATE_READY, paused: true})
  await player.dispatch(play({manual: true}))
  await expect.poll(() => ({...scene(), position: player.element.position})).toMatchObject(expected)
})

test.each([
  ['the next episodes of the show', {episodeID: 'a'}, 'Harbour', ['b', 'c']],
  ['the next downloads of the show', {episodeID: 'a', isFromDownloads: true}, 'Harbour', ['c']],
  ['the rest of the mix', {episodeID: 'c', isCuratedMix: true, curatedMixId: 'm'}, 'Sea air', ['a', 'b']],
  ['nothing after the last one', {episodeID: 'c'}, '', []],
])('the queue holds %s', async (_title, episode, title, expected) => {
  const [a, , c] = server.episodes
  if (a && c) player.dispatch(downloadsOf([a, c]))
  await open(episode)
  await expect.poll(() => scene().queue).toEqual(expected)
  expect(player.getState().playlist.playlistTitle).toBe(title)
})

const endTrack = async () => {
  player.playTo(1800)
  player.element.isPlaying = false
  await player.report('playback-active-track-changed')
}
const resumeNearEnd = async () => {
  await player.dispatch(pause())
  vi.useFakeTimers({toFake: ['Date'], now: Date.now() + 3_600_000})
  await player.dispatch(play())
  await endTrack()
}
test.each([
  ['played to its end', endTrack, 100, []],
  ['resumed in its last seconds', resumeNearEnd, 100, []],
  ['skipped as done', () => player.dispatch(skipToNextTrack()), 100, []],
  ['skipped', () => player.dispatch(skipToNextTrack({markAsDone: false})), 25, ['a']],
])('an episode %s is followed by the next one, and its progress and download are updated', async (_title, end, progress, downloads) => {
  player.dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings: {...DEFAULT_SETTINGS, downloadsDeletePlayedEpisodes: true}}})
  player.dispatch(downloadsOf(server.episodes.slice(0, 1)))
  await open({episodeID: 'a'}, 450)
  await end()
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
  expect(server.progress['ann-a']).toBe(progress)
  expect(player.getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id)).toEqual(downloads)
})

test('pausing between two episodes, while the queue is still being built, keeps the second one paused', async () => {
  let sendQueue = () => {}
  server.delays = [0, 0, 0, new Promise(resolve => (sendQueue = resolve))]
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.element.isPlaying, {interval: 1}).toBe(true)
  const ending = endTrack()
  await player.dispatch(media()).pause()
  sendQueue()
  await ending
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  expect(player.element.isPlaying).toBe(false)
})

test('a sleep timer that expires between two episodes stops the second one', async () => {
  await open({episodeID: 'a'}, 450)
  player.dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: 5, sleepTimerExpiration: Date.now()}})
  void player.report('buffering')
  await endTrack()
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  await expect.poll(() => player.getState().audioPlayer.sleepTimerValue).toBe('OFF')
  expect(player.element.isPlaying).toBe(false)
  expect(player.getState().audioPlayer.trackPlayerUIState).toBe(TRACK_PLAYER_UI_STATE_PAUSED)
})

test.each([
  ['was loaded at app start', () => open({episodeID: 'b', autoPlayOnLoad: false, showError: false})],
  [
    'followed with continuous playback turned off',
    async () => {
      player.dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings: {...DEFAULT_SETTINGS, playbackContinuous: false}}})
      await open({episodeID: 'a'}, 450)
      await endTrack()
    },
  ],
])('an episode that %s shows an error when it fails after the user pressed play', async (_title, load) => {
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  await load()
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  await player.dispatch(play({manual: true}))
  player.dispatch(showPlaybackErrorAlert())
  expect(alert).toHaveBeenCalledTimes(1)
})

const setEntitlement = (entitlement: 'free' | 'brimolaPlus') => player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement}}})
test.each([
  ['the subscription that it needs has ended', {media: []}, () => setEntitlement('free')],
  [
    'it is not for children and kids mode has started while the server failed',
    {series: {id: 's', childFriendly: false}},
    async () => {
      server.isBroken = true
      player.dispatch({type: SET_APPMODE, payload: {enabled: true, mode: 'KIDS_MODE'}})
      await player.dispatch(applyModeToPlayer())
    },
  ],
])('a queued episode is skipped if %s', async (_title, next, change) => {
  for (const episode of server.episodes) episode.series = {id: 's', childFriendly: true}
  Object.assign(server.episodes[1] ?? {}, next)
  setEntitlement('brimolaPlus')
  await open({episodeID: 'a'}, 450)
  await expect.poll(() => scene().queue).toEqual(['b', 'c'])
  await change()
  await endTrack()
  await expect.poll(scene).toMatchObject({sounds: 'c.mp3', shown: 'c'})
})

test.each([
  ['failed', (fails: boolean) => Object.assign(server, {refused: fails ? ['AllEpisodesBySeries'] : []})],
  ['had no network', (fails: boolean) => player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: !fails}))],
])('when the query for the queue %s, the queue is built again at the end of the episode', async (_title, fail) => {
  player.dispatch(downloadsOf(server.episodes.slice(0, 1)))
  fail(true)
  await open({episodeID: 'a'}, 450)
  await expect.poll(() => player.getState().playlist.hasFailed).toBe(true)
  fail(false)
  await endTrack()
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
})

test('skipping an episode before its queue is built plays the next one', async () => {
  server.delays = [0, 0, 0, 100, 100]
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.element.isPlaying, {interval: 1}).toBe(true)
  expect(scene().queue).toEqual([])
  await player.dispatch(skipToNextTrack({markAsDone: false}))
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
})

test('an episode of a mix that is reloaded while it loads keeps the queue of its mix', async () => {
  Object.assign(server.episodes[2] ?? {}, {mediaPlus: [{url: {url: 'c.mp3'}}, {url: {url: 'c.m3u8', featureName: 'atmos'}}]})
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  player.element.trackDelay = 20
  void player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true, isCuratedMix: true, curatedMixId: 'm'}))
  await expect.poll(() => scene().shown, {interval: 1}).toBe('c')
  await player.dispatch(onToggleAtmos({playsOn: true}))
  await expect.poll(scene).toEqual({sounds: 'c.mp3', shown: 'c', queue: ['a', 'b']})
})

test('an episode that follows automatically is removed from the queue, even if the next queue cannot be built', async () => {
  await open({episodeID: 'a'}, 450)
  await expect.poll(() => scene().queue).toEqual(['b', 'c'])
  server.isBroken = true
  await endTrack()
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
})

test.each([
  ['closes the dialogs of the player', true, []],
  ['leaves dialogs open that were opened elsewhere', false, [ATMOS_INFO_MODAL_KEY]],
])('the end of the last episode saves its progress, clears the player and %s', async (_title, isRaised, stillOpen) => {
  await open({episodeID: 'c'}, 1795)
  player.dispatch(setPlayerVisibility(isRaised))
  player.dispatch(setModal(ATMOS_INFO_MODAL_KEY, {}))
  if (isRaised) player.dispatch(setModal(SLEEPTIMER_MODAL_KEY, {}))
  await player.report('playback-active-track-changed')
  expect(scene()).toMatchObject({sounds: null, shown: undefined})
  expect(Object.keys(player.getState().modal.modals)).toEqual(stillOpen)
  await expect.poll(() => server.progress['ann-c']).toBe(100)
})
