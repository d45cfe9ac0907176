import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {LOADING_FLOW_UI_STATE_READY} from '#/core/names/player'
import {setIsAtmosTrack, setPosition} from '#/data/store/slices/audioPlayer'
import {setConnected} from '#/data/store/slices/chromecast'
import {DOWNLOADS_SET_DOWNLOADED_EPISODES} from '#/data/store/slices/downloads'
import {alerts} from '#/platform/alerts/alerts'
import {devices} from '#/platform/devices/devices'
import type {Handlers, MovedBy} from '#/platform/player/contract'
import {PlayerControl} from '#/platform/player/playerControl'
import {SKIP_SECONDS} from '#/platform/player/timeSteps'
import {fakePlayer, fakeServer, resetDevice} from '#/testing/fakeWorld'
import {reset} from '../commands'
import {navigateToPlayerWithEpisodeId} from '../entry'
import {setCurrentEpisode} from '../loading'
import {setSeekPosition} from '../progress/position'
import {announceReceiver} from '../receiver'
import {createPlayerEvents} from './playerEvents'

let player: ReturnType<typeof fakePlayer>
let events: Handlers
let sent: unknown[][]
let server: ReturnType<typeof fakeServer>

beforeEach(async () => {
  await resetDevice()
  server = fakeServer()
  player = fakePlayer()
  sent = []
  const record =
    (name: string) =>
    (...values: unknown[]) =>
      void sent.push([name, ...values])
  const commands = ['play', 'pause', 'loadMedia', 'skipForward', 'skipBackward', 'seek'].map(name => [name, record(name)])
  announceReceiver(Object.fromEntries(commands))
  events = player.dispatch(createPlayerEvents())
})
afterEach(async () => {
  await player.dispatch(reset())
  devices?.phone.set({os: 'android'})
})

const shown = () => player.getState().audioPlayer.currentEpisode?.id

test('a duplicate "ended" event does not skip an episode', async () => {
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  events.onEnd({date: 10_000})
  await expect.poll(shown).toBe('b')
  await expect.poll(() => player.getState().playlist.playlistEpisodes.length).toBe(1)
  events.onEnd({date: 14_000})
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(shown()).toBe('b')
})

test('an episode opened during a seek in the previous one shows its own progress', async () => {
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.getState().audioPlayer.duration).toBe(1800)
  await player.dispatch(setSeekPosition({seekTs: 1800, by: 'choice'}))
  await player.dispatch(setCurrentEpisode({episodeID: 'b', autoPlayOnLoad: true}))
  await expect.poll(() => player.getState().audioPlayer.duration).toBe(1800)
  events.onTimeChanged({currentTime: 12_000})
  expect(player.getState().audioPlayer.position).toBe(12)
})

test.each([true, false])('a download that cannot be played gives way to the stream, which plays only if the download was to play: %s', async wasPlaying => {
  const [episode] = server.episodes
  if (!episode) return
  const episodeData = {episode, downloadTime: 0, isAtmosTrack: false, isPenthera: false, isBrimolaPlus: false}
  player.dispatch({type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [{episodeData, audioPath: '/a.mp3'}]}})
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: false}))
  await expect.poll(() => player.getState().audioPlayer.playheadStartPosition).toBe(0)
  events.onError({message: 'decoding failed', wasPlaying})
  await expect.poll(() => player.element.source).toBe('a.mp3')
  await expect.poll(() => player.getState().audioPlayer.playheadStartPosition).toBe(0)
  expect(player.element.isPlaying).toBe(wasPlaying)
})

test('a pause on the lock screen also holds for an episode that is being fetched, however little of the current one is loaded', async () => {
  devices?.phone.set({os: 'ios'})
  await player.dispatch(setCurrentEpisode({episodeID: 'a', autoPlayOnLoad: true}))
  await expect.poll(() => player.element.isPlaying).toBe(true)
  Object.assign(PlayerControl, {getPlayer: () => ({source: 'a'}), getProgress: () => ({position: 600, buffered: 602, duration: 1800})})
  server.delays = [20]
  void player.dispatch(navigateToPlayerWithEpisodeId({episodeID: 'b'}))
  events.onPause({isRemote: true})
  await expect.poll(() => [shown(), player.getState().audioPlayer.loadingFlowUIState]).toEqual(['b', LOADING_FLOW_UI_STATE_READY])
  expect(player.element.isPlaying).toBe(false)
})

test('on iOS, Dolby Atmos gives way to stereo when the buffer runs empty for the second time since a seek, and the queue stays the same', async () => {
  devices?.phone.set({os: 'ios'})
  const alert = vi.spyOn(alerts, 'show').mockReturnValue()
  await player.dispatch(setCurrentEpisode({episodeID: 'c', autoPlayOnLoad: true, isCuratedMix: true, curatedMixId: 'm'}))
  await expect.poll(() => player.element.isPlaying).toBe(true)
  player.dispatch(setIsAtmosTrack({isAtmosTrack: true}))
  Object.assign(PlayerControl, {getProgress: () => ({position: player.element.position, buffered: player.element.position + 2, duration: 1800})})
  const playUntilEmpty = (second: number) => {
    player.element.position = second
    events.onTimeChanged({currentTime: second * 1000})
    events.onWaiting()
  }
  playUntilEmpty(100)
  await player.dispatch(setSeekPosition({seekTs: 900, by: 'choice'}))
  events.onSeeking({initialSeekVal: 100, eventData: {date: 0}, by: 'app'})
  events.onWaiting()
  playUntilEmpty(901)
  expect(alert).not.toHaveBeenCalled()
  playUntilEmpty(902)
  await expect.poll(() => player.getState().audioPlayer.atmosDisabledForSession).toBe(true)
  await expect.poll(() => player.element).toMatchObject({isPlaying: true, position: 902, source: 'c.mp3'})
  await expect.poll(() => player.getState().playlist.playlistEpisodes.map(({id}) => id)).toEqual(['a', 'b'])
  expect(alert).toHaveBeenCalledTimes(1)
})

test.each<[string, MovedBy, number, unknown[]]>([
  ['a press on the lock screen by the seconds of the forward button is a skip', 'skip', 100 + SKIP_SECONDS.forward, [['skipForward', false]]],
  ['so is one by the seconds of the back button', 'skip', 100 - SKIP_SECONDS.back, [['skipBackward', false]]],
  ['a press by fewer seconds is relative to the receiver’s position', 'skip', 100 + 10, [['seek', 500 + 10]]],
  ['a drag is absolute', 'choice', 400, [['seek', 400]]],
  ['a seek that came from the receiver’s own command is not sent again', 'app', 100 + SKIP_SECONDS.forward, []],
])('the receiver follows the phone: %s', (_title, by, finalSeekValue, expected) => {
  player.dispatch(setConnected(true))
  player.dispatch(setPosition({position: 500}))
  events.onSeeking({initialSeekVal: 100, eventData: {date: 0}, by})
  events.onSeeked({finalSeekValue})
  expect(sent).toEqual(expected)
})
