import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {ATMOS_INFO_MODAL_KEY, OFFLINE_MODAL_KEY, RESTRICTED_BATTERY_MODAL_KEY, SLEEPTIMER_MODAL_KEY} from '#/core/names/modalKeys'
import {LOADING_FLOW_UI_STATE_READY} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import type {Episode} from '#/data/content/records'
import {setModal} from '#/data/modal/modal'
import {putSearchHistory} from '#/data/search/searchHistory'
import {clearUser} from '#/data/session/clearUser'
import {AUDIOPLAYER_SET_SLEEP_TIMER, setIsAtmosTrack, setIsRestrictedBattery} from '#/data/store/slices/audioPlayer'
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
import {downloadsOf, fakePlayer, fakeServer, takeNewDevice} from '#/testing/fakeWorld'
import {pause, reset} from './commands'
import {navigateToPlayerWithDownloadedEpisode, navigateToPlayerWithEpisode, navigateToPlayerWithEpisodeId} from './entry'
import {type EpisodeToLoad, setCurrentEpisode} from './loading'
import {media} from './media'
import {play} from './play'
import {showPlaybackErrorAlert} from './playerState'
import {catchUpWithOtherDevices} from './progress/listening'
import {onSubscribeToBrimola, onToggleAtmos, resetEpisode} from './reload'
import {skipToNextTrack} from './stateMachine'

let server: ReturnType<typeof fakeServer>
let player: ReturnType<typeof fakePlayer>
const {warn, error} = console

beforeEach(async () => {
  Object.assign(console, {warn: () => undefined, error: () => undefined})
  await takeNewDevice()
  server = fakeServer()
  player = fakePlayer()
})
afterEach(async () => {
  await player.dispatch(reset())
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
  devices?.phone.set({os: 'android'})
  Object.assign(console, {warn, error})
})

/** What sounds, what is shown and what follows. */
function scene() {
  const {audioPlayer, playlist} = player.getState()
  const sounds = player.element.isPlaying ? player.element.source : null
  return {sounds, shown: audioPlayer.currentEpisode?.id, queue: playlist.playlistEpisodes.map(({id}) => id)}
}
const isReady = () => player.getState().audioPlayer.loadingFlowUIState === LOADING_FLOW_UI_STATE_READY

async function open(episode: EpisodeToLoad, seconds = 0) {
  await player.dispatch(setCurrentEpisode({autoPlayOnLoad: true, ...episode}))
  await expect.poll(isReady).toBe(true)
  if (seconds) player.hearTo(seconds)
}

test.each([
  ['the first answer comes last', [60, 5, 20]],
  ['the answers come in order', [5, 20, 40]],
  ['the newest answer comes first', [40, 60, 5]],
])('after one episode, another and the first again, everything agrees: %s', async (_promise, delays) => {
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

test('of two presses in a list the later one opens, however long the first one takes', async () => {
  server.delays = [40, 0]
  for (const episodeID of ['a', 'b']) void player.dispatch(navigateToPlayerWithEpisodeId({episodeID}))
  await new Promise(resolve => setTimeout(resolve, 80))
  await expect.poll(scene).toMatchObject({sounds: 'b.mp3', shown: 'b'})
})

test('a film is loaded only for who may see it, and whoever listens listens on when that changes', async () => {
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

test('an episode that was pressed before the listener’s tier was known plays as the film that it is for them', async () => {
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: 'a.mp3'}}, {url: {url: 'a.m3u8', featureName: 'video'}}]})
  player.element.trackDelay = 20
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.getState().audioPlayer.mediaTypePlaying, {interval: 1}).toBe('audio')
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  await player.dispatch(onSubscribeToBrimola())
  await expect.poll(scene).toMatchObject({sounds: 'a.m3u8'})
})

test('a download waits for no other one', async () => {
  const [episode] = server.episodes
  if (!episode) return
  const episodeData = {episode, downloadTime: 0, isAtmosTrack: false, isPenthera: false, isBrimolaPlus: false}
  player.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [{episodeData, audioPath: '/a.mp3'}]}})
  player.dispatch(setDownloadInProgress('b', true))
  await player.dispatch(navigateToPlayerWithDownloadedEpisode({episode}))
  await expect.poll(scene, {timeout: 1000}).toMatchObject({sounds: '/a.mp3'})
})

test('a press on play counts although the player has not got the waiting episode yet', async () => {
  const {createTrack} = PlayerControl
  vi.spyOn(PlayerControl, 'createTrack').mockImplementationOnce(async track => {
    await player.dispatch(media()).play()
    return createTrack(track)
  })
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: false}))
  await expect.poll(scene).toMatchObject({sounds: 'a.mp3'})
})

/** Opens an episode whose track is there before its place is known. Returns what lets the server tell the place. */
async function openWithoutPlace() {
  let tellPlace = () => {}
  server.progress['ann-a'] = 50
  server.delays = [new Promise(resolve => (tellPlace = resolve))]
  void player.dispatch(setCurrentEpisode({episode: server.episodes[0], autoPlayOnLoad: true}))
  await expect.poll(() => player.getState().audioPlayer.duration, {interval: 1}).toBe(1800)
  return tellPlace
}

test('a second press on an episode whose place is still looked for does not play its beginning', async () => {
  const tellPlace = await openWithoutPlace()
  await player.dispatch(media()).play()
  expect(player.element.isPlaying).toBe(false)
  tellPlace()
  await expect.poll(() => player.element).toMatchObject({isPlaying: true, position: 900})
})

test('a pause that is pressed while an episode loads holds: it is ready at its place, and silent', async () => {
  const tellPlace = await openWithoutPlace()
  await player.dispatch(media()).pause()
  tellPlace()
  await expect.poll(isReady).toBe(true)
  expect(player.element).toMatchObject({isPlaying: false, position: 900})

  server.delays = [20]
  const opening = player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  await player.dispatch(media()).pause()
  await opening
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  expect(player.element.isPlaying).toBe(false)
})

test('whoever moves an episode while its place is still looked for stays where they went', async () => {
  const tellPlace = await openWithoutPlace()
  server.refused = ['SetListeningHistories']
  player.dispatch(media()).seek(300)
  tellPlace()
  await expect.poll(() => player.element.isPlaying).toBe(true)
  expect(player.element.position).toBe(300)
})

test('whoever logs out while a pressed episode is fetched hears no more of it', async () => {
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  server.delays = [20]
  server.isBroken = true
  const pressing = player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  await player.dispatch(clearUser())
  await pressing
  expect(alert).not.toHaveBeenCalled()
})

test('an episode that is not for this listener leaves alone what plays, and says so', async () => {
  const toasts: string[] = []
  const stopDrawing = setToastRenderer(({text}) => toasts.push(text))
  Object.assign(server.episodes[1] ?? {}, {media: []})
  await open({episodeID: 'a'}, 900)
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  await player.dispatch(setCurrentEpisode({episodeID: 'b'}))
  stopDrawing()
  expect(toasts).toEqual(['This episode is for Brimola+ listeners.'])
  expect(scene()).toMatchObject({sounds: 'a.mp3', shown: 'a'})
  expect(player.getState().audioPlayer).toMatchObject({paused: false, playerVisible: false, loadingFlowUIState: LOADING_FLOW_UI_STATE_READY})
})

test('what a listener kept while they had the plus tier plays from wherever it is pressed', async () => {
  const [episode] = server.episodes
  if (!episode) return
  episode.media = []
  const episodeData = {episode, downloadTime: 0, isAtmosTrack: false, isPenthera: false, isBrimolaPlus: true}
  player.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [{episodeData, audioPath: '/a.mp3'}]}})
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  await expect.poll(scene).toMatchObject({sounds: '/a.mp3'})
})

test.each([
  ['its record', () => navigateToPlayerWithEpisode({episode: server.episodes[1] as Episode})],
  ['its id alone', () => navigateToPlayerWithEpisodeId({episodeID: 'b'})],
])('without a network a press that has %s leaves alone what plays, and says why', async (_promise, press) => {
  await open({episodeID: 'a'}, 900)
  player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: false}))
  await player.dispatch(press())
  expect(scene()).toMatchObject({sounds: 'a.mp3', shown: 'a'})
  expect(Object.keys(player.getState().modal.modals)).toEqual([OFFLINE_MODAL_KEY])
})

test.each([
  ['gone', 'z', []],
  ['out of reach', 'a', ['a']],
])('whoever presses a recent search that is %s keeps it unless it is gone', async (_why, id, left) => {
  server.isBroken = id === 'a'
  vi.spyOn(alerts, 'show').mockImplementation((_title, _message, buttons) => buttons?.[0]?.onPress?.())
  player.dispatch(putSearchHistory({resultType: 'episode', id, title: 'Harbour', image: 1}))
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: id}))
  expect(player.getState().search.searchHistory.map(({data}) => data.id)).toEqual(left)
})

test('an iPhone’s downloads make way for an episode that loads, not for a press that leads nowhere, and never for good', async () => {
  vi.spyOn(alerts, 'show').mockReturnValue()
  devices?.phone.set({os: 'ios'})
  player.dispatch(setDownloadInProgress('z', true))
  const isHeld = () => player.getState().downloads.enginePaused
  server.isBroken = true
  await player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  expect(isHeld()).toBe(false)

  server.isBroken = false
  player.element.refusesNext = true
  vi.useFakeTimers()
  void player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'a'}))
  await vi.advanceTimersByTimeAsync(1000)
  expect(isHeld()).toBe(true)
  // Nothing else releases them on this system when the listener comes back.
  player.dispatch({type: SCREEN_SET_APP_STATE, payload: {appState: 'background'}})
  await vi.advanceTimersByTimeAsync(30_000)
  expect(isHeld()).toBe(false)
})

test('a pause while buffering saves, and nothing saves after it', async () => {
  await open({episodeID: 'a'}, 720)
  void player.report('buffering')
  await player.dispatch(pause())
  await expect.poll(() => server.progress['ann-a']).toBe(40)
  expect(player.getState().audioPlayer.progressTimer).toBeNull()
})

test('a place that is chosen during a pause is saved', async () => {
  await open({episodeID: 'a'}, 720)
  await player.dispatch(pause())
  player.dispatch(media()).seek(900)
  await expect.poll(() => server.progress['ann-a']).toBe(50)
})

test('an episode that only waits in the player is never saved', async () => {
  server.progress['ann-a'] = 40
  await open({episodeID: 'a', autoPlayOnLoad: false})
  server.progress['ann-a'] = 80
  await open({episodeID: 'b'})
  expect(server.saves).toEqual([])
})

test('a paused episode follows the listener to the place where another device went on', async () => {
  server.progress['ann-a'] = 40
  await open({episodeID: 'a', autoPlayOnLoad: false})
  server.progress['ann-a'] = 80
  server.dates['ann-a'] = new Date().toISOString()
  await player.dispatch(catchUpWithOtherDevices())
  expect(player.element.position).toBe(1440)
})

test('an iPhone plays on when its stream has run dry, the second time in stereo instead of Dolby Atmos, and the mix goes on', async () => {
  devices?.phone.set({os: 'ios'})
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  await open({episodeID: 'c', isCuratedMix: true, curatedMixId: 'm'}, 900)
  player.dispatch(setIsAtmosTrack({isAtmosTrack: true}))
  Object.assign(PlayerControl, {getProgress: () => ({position: player.element.position, buffered: player.element.position + 2, duration: 1800})})
  const runDry = () => {
    player.element.isPlaying = false
    return player.report('paused')
  }
  await runDry()
  expect([player.element.isPlaying, alert.mock.calls.length]).toEqual([true, 0])
  await runDry()
  await expect.poll(scene).toEqual({sounds: 'c.mp3', shown: 'c', queue: ['a', 'b']})
  expect(player.element.position).toBe(900)
  expect(player.getState().audioPlayer.atmosDisabledForSession).toBe(true)
})

test('an iPhone that is paused right after a skip stays paused', async () => {
  devices?.phone.set({os: 'ios'})
  await open({episodeID: 'a'}, 60)
  vi.useFakeTimers()
  const {skipForward, pause} = player.dispatch(media())
  skipForward(true)
  await pause()
  await vi.advanceTimersByTimeAsync(1000)
  expect(player.element).toMatchObject({isPlaying: false, position: 90})
})

test('an iPhone that each skip has stopped plays on after the last of them', async () => {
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

test('whoever takes their headphones off in bed keeps their place and the sleep timer', async () => {
  Object.assign(server.episodes[0] ?? {}, {mediaPlus: [{url: {url: 'a.mp3'}}, {url: {url: 'a.m3u8', featureName: 'atmos'}}]})
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  await open({episodeID: 'a'}, 600)
  player.dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: 5, sleepTimerExpiration: Date.now() + 300_000}})
  await player.dispatch(onToggleAtmos())
  await expect.poll(isReady).toBe(true)
  expect(player.element).toMatchObject({isPlaying: false, position: 600})
  expect(player.getState().audioPlayer.sleepTimerValue).toBe(5)
})

test('a sleep timer that ran out during a pause does not stop the next play from the lock screen', async () => {
  await open({episodeID: 'a'}, 60)
  await player.dispatch(pause())
  player.dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: 5, sleepTimerExpiration: Date.now() - 1}})
  await PlayerControl.play()
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(player.element.isPlaying).toBe(true)
})

test('leaving an episode saves it, and coming back goes on there', async () => {
  await open({episodeID: 'a'}, 900)
  await open({episodeID: 'b'})
  expect(server.progress).toEqual({'ann-a': 50})
  await open({episodeID: 'a'})
  expect(player.element.position).toBe(900)
})

test('an episode that is left while the player still has the former one keeps its progress', async () => {
  server.progress['ann-b'] = 70
  await open({episodeID: 'a'}, 900)
  player.element.trackDelay = 20
  void player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: true}))
  await expect.poll(() => scene().shown, {interval: 1}).toBe('b')
  await open({episodeID: 'c'})
  expect(server.progress).toEqual({'ann-a': 50, 'ann-b': 70})
})

const openAnother = () => player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: true}))
test('while Android restricts the battery, the first play explains it and the second one plays; whoever drives just listens', async () => {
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
  // Or an iPhone, where Dolby Atmos is explained, would take the first stall for a pause.
  expect(player.getState().audioPlayer.intentionallyPaused).toBe(false)
  await player.dispatch(play({manual: true}))
  expect(player.element.isPlaying).toBe(true)
})

test('the late duration of an episode that was left says nothing about the next one', async () => {
  server.progress['ann-b'] = 50
  player.element.metadataDelay = 30
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.element.source, {interval: 1}).toBe('a.mp3')
  Object.assign(player.element, {metadataDelay: 2, trackDelay: 60})
  await open({episodeID: 'b'})
  expect(player.element).toMatchObject({source: 'b.mp3', position: 900, isPlaying: true})
})

test.each([
  [
    'the media host refused the track',
    () => {
      player.element.refusesNext = true
      return openAnother()
    },
    {shown: 'b', sounds: 'b.mp3', position: 0},
  ],
  [
    'the server stopped answering',
    () => {
      server.isBroken = true
      return openAnother()
    },
    {shown: 'a', sounds: 'a.mp3', position: 900},
  ],
  [
    'the stream broke off',
    () => {
      player.element.isPlaying = false
      player.dispatch(showPlaybackErrorAlert())
    },
    {shown: 'a', sounds: 'a.mp3', position: 900},
  ],
])('after %s, nothing sounds and the next press of play recovers', async (_promise, breakIt, expected) => {
  await open({episodeID: 'a'}, 900)
  await breakIt()
  expect(player.element.isPlaying).toBe(false)
  expect(player.getState().audioPlayer).toMatchObject({loadingFlowUIState: LOADING_FLOW_UI_STATE_READY, paused: true})
  await player.dispatch(play({manual: true}))
  await expect.poll(() => ({...scene(), position: player.element.position})).toMatchObject(expected)
})

test.each([
  ['the next ones of the show', {episodeID: 'a'}, 'Harbour', ['b', 'c']],
  ['the next downloads of the show', {episodeID: 'a', isFromDownloads: true}, 'Harbour', ['c']],
  ['the rest of the mix', {episodeID: 'c', isCuratedMix: true, curatedMixId: 'm'}, 'Sea air', ['a', 'b']],
  ['nothing after the last one', {episodeID: 'c'}, '', []],
])('the queue holds %s', async (_promise, episode, title, expected) => {
  const [a, , c] = server.episodes
  if (a && c) player.dispatch(downloadsOf([a, c]))
  await open(episode)
  await expect.poll(() => scene().queue).toEqual(expected)
  expect(player.getState().playlist.playlistTitle).toBe(title)
})

const ends = async () => {
  player.hearTo(1800)
  player.element.isPlaying = false
  await player.report('playback-active-track-changed')
}
test.each([
  ['heard to its end', ends, 100, []],
  ['skipped as done', () => player.dispatch(skipToNextTrack()), 100, []],
  ['skipped', () => player.dispatch(skipToNextTrack({markAsDone: false})), 25, ['a']],
])('an episode %s makes way for the next, with its progress and its download as they should be', async (_promise, end, progress, downloads) => {
  player.dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings: {...DEFAULT_SETTINGS, downloadsDeletePlayedEpisodes: true}}})
  player.dispatch(downloadsOf(server.episodes.slice(0, 1)))
  await open({episodeID: 'a'}, 450)
  await end()
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
  expect(server.progress['ann-a']).toBe(progress)
  // Or an iPhone would take the next one's first stall for a pause, and stay silent.
  await expect.poll(() => player.getState().audioPlayer.intentionallyPaused).toBe(false)
  expect(player.getState().downloads.downloadedEpisodes.map(({episodeData}) => episodeData.episode.id)).toEqual(downloads)
})

test('a sleep timer that runs out between two episodes stops the second one', async () => {
  await open({episodeID: 'a'}, 450)
  player.dispatch({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: 5, sleepTimerExpiration: Date.now()}})
  await ends()
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  await expect.poll(() => player.getState().audioPlayer.sleepTimerValue).toBe('OFF')
  expect(player.element.isPlaying).toBe(false)
})

test.each([
  ['waits since the start', () => open({episodeID: 'b', autoPlayOnLoad: false, showError: false})],
  [
    'has followed without continuous playback',
    async () => {
      player.dispatch({type: SETTINGS_SET_ACCOUNT_SETTINGS, payload: {settings: {...DEFAULT_SETTINGS, playbackContinuous: false}}})
      await open({episodeID: 'a'}, 450)
      await ends()
    },
  ],
])('an episode that %s says so when it fails at the listener’s press', async (_why, bring) => {
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  await bring()
  await expect.poll(() => scene().shown === 'b' && isReady()).toBe(true)
  await player.dispatch(play({manual: true}))
  player.dispatch(showPlaybackErrorAlert())
  expect(alert).toHaveBeenCalledTimes(1)
})

test('an episode whose subscription has ended since the queue was built is passed over', async () => {
  Object.assign(server.episodes[1] ?? {}, {media: []})
  const setEntitlement = (entitlement: 'free' | 'brimolaPlus') => player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement}}})
  setEntitlement('brimolaPlus')
  await open({episodeID: 'a'}, 450)
  await expect.poll(() => scene().queue).toEqual(['b', 'c'])
  setEntitlement('free')
  await ends()
  await expect.poll(scene).toMatchObject({sounds: 'c.mp3', shown: 'c'})
})

test.each([
  ['failed', (fails: boolean) => Object.assign(server, {refused: fails ? ['AllEpisodesBySeries'] : []})],
  ['had no network', (fails: boolean) => player.dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: !fails}))],
])('a query that %s is not the end of the show: at the end of the episode the queue is built once more', async (_why, fail) => {
  player.dispatch(downloadsOf(server.episodes.slice(0, 1)))
  fail(true)
  await open({episodeID: 'a'}, 450)
  await expect.poll(() => player.getState().playlist.hasFailed).toBe(true)
  fail(false)
  await ends()
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
})

test('who skips an episode before it is known what follows hears what follows', async () => {
  server.delays = [0, 0, 0, 100, 100]
  void player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.element.isPlaying, {interval: 1}).toBe(true)
  expect(scene().queue).toEqual([])
  await player.dispatch(skipToNextTrack({markAsDone: false}))
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
})

test('an episode of a mix that is loaded again while it loads keeps its mix', async () => {
  Object.assign(server.episodes[2] ?? {}, {mediaPlus: [{url: {url: 'c.mp3'}}, {url: {url: 'c.m3u8', featureName: 'atmos'}}]})
  player.dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: 'brimolaPlus'}}})
  player.element.trackDelay = 20
  void player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true, isCuratedMix: true, curatedMixId: 'm'}))
  await expect.poll(() => scene().shown, {interval: 1}).toBe('c')
  await player.dispatch(onToggleAtmos({playsOn: true}))
  await expect.poll(scene).toEqual({sounds: 'c.mp3', shown: 'c', queue: ['a', 'b']})
})

test('an episode that follows by itself has left the queue, also when the next queue cannot be built', async () => {
  await open({episodeID: 'a'}, 450)
  await expect.poll(() => scene().queue).toEqual(['b', 'c'])
  server.isBroken = true
  await ends()
  await expect.poll(scene).toEqual({sounds: 'b.mp3', shown: 'b', queue: ['c']})
})

test.each([
  ['closes what was open over it', true, []],
  ['leaves alone what is read elsewhere meanwhile', false, [ATMOS_INFO_MODAL_KEY]],
])('the end of the last episode saves it, empties the player and %s', async (_promise, isRaised, stillOpen) => {
  await open({episodeID: 'c'}, 1795)
  player.dispatch(setPlayerVisibility(isRaised))
  player.dispatch(setModal(ATMOS_INFO_MODAL_KEY, {}))
  if (isRaised) player.dispatch(setModal(SLEEPTIMER_MODAL_KEY, {}))
  await player.report('playback-active-track-changed')
  expect(scene()).toMatchObject({sounds: null, shown: undefined})
  expect(Object.keys(player.getState().modal.modals)).toEqual(stillOpen)
  await expect.poll(() => server.progress['ann-c']).toBe(100)
})
