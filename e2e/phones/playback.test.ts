import {expect} from 'vitest'
import type {BackEnd} from '../support/backEnd'
import {signIn} from '../support/hands'
import type {PhoneHands} from '../support/phone/hands'
import {conditionsOf} from '../support/phone/modules/nativePlayer'
import {lockScreen, sounding, stream} from '../support/phone/modules/player'
import type {Phone} from '../support/phone/phone'
import {onPhones} from '../support/phones'

const FREE = 'free@example.com'
const [FIRST, SECOND, THIRD] = [
  {id: '1001011', title: 'The Man Who Slept Standing'},
  {id: '1001012', title: 'Mrs Oduya’s Umbrella'},
  {id: '1001013', title: 'The Lounge Piano'},
]
const SECONDS = 600
const SLOW_SEEK_MS = 1500

type On = {me: PhoneHands; phone: Phone; backEnd: BackEnd}

const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const pressPlay = ({me}: On) => me.press('Play/Pause', 'player-screen')
const soundsLike = ({phone}: On, {id}: {id: string}) => expect.poll(() => sounding(phone)?.source.uri).toContain(id)

/** In percent, as stored on the server. */
const savedPosition = async ({backEnd}: On, {id} = FIRST) =>
  (await backEnd.user(FREE)).history.find(({episodeID}: {episodeID: string}) => episodeID === id)?.percentageCompleted
const expectSaved = (on: On, second: number, what: string) =>
  expect.poll(async () => Math.abs(((await savedPosition(on)) / 100) * SECONDS - second) < 8, {message: `${what}: ${second} s`}).toBe(true)

async function playOnTablet({backEnd}: On, second: number, {id} = FIRST) {
  await wait(2500) // users don't switch devices faster than this
  await backEnd.changeUser(FREE, {history: [{episodeID: id, percentageCompleted: (second / SECONDS) * 100}]})
}

/** Opens the player with an episode of ten minutes. */
async function openPlayer({me, backEnd}: On) {
  for (const {id} of [FIRST, SECOND]) {
    await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id, fields: {duration: SECONDS, durationPlus: SECONDS}}})
  }
  await signIn(me)
  await me.press(FIRST.title, 'miniplayer-title')
}

onPhones('the lock screen, headsets and cars move the player in every state, and the server has the position that the user means', async on => {
  const {phone, backEnd} = on
  const screen = () => lockScreen(phone)
  const press = async (button: 'forward' | 'back', times: number) => {
    for (let count = 0; count < times; count++) {
      screen().press(button)
      await wait(250)
    }
  }
  const [forward, back] = phone.os === 'ios' ? [10, 10] : [30, 15]
  await openPlayer(on)
  conditionsOf(phone).seekMs = SLOW_SEEK_MS

  await pressPlay(on)
  await on.me.hear(331)
  screen().drag(400)
  await wait(3000)
  screen().press('pause')
  await expectSaved(on, 402, 'a drag during playback, and a pause soon after that')

  conditionsOf(phone).seekMs = 100
  await playOnTablet(on, 500)
  screen().drag(200)
  await wait(500)
  screen().press('play')
  await expectSaved(on, 200, 'a drag while paused, although another device is ahead')
  await press('forward', 2)
  await expectSaved(on, 203 + 2 * forward, 'two presses in quick succession')
  screen().press('pause')

  await backEnd.fault({match: 'ListeningHistoryByUserAndEpisodeMinimal', mode: 'delay', ms: 1500, times: 0})
  await playOnTablet(on, 500)
  await press('back', 4)
  screen().press('play')
  await expectSaved(on, 500 - 4 * back, 'presses while paused are relative to the newest position, also if that comes late')
  await backEnd.clearFaults()
  screen().press('pause')
  if (phone.os === 'ios') return

  await wait(500)
  const {currentTime} = [...phone.players].find(({showNowPlayingNotification}) => showNowPlayingNotification)
  screen().press('previous')
  await expectSaved(on, currentTime - 15, '“previous” skips back')
})

onPhones('no position is lost when the player is paused, or the application ends, during a seek', async on => {
  const {me, phone} = on
  await openPlayer(on)
  conditionsOf(phone).seekMs = SLOW_SEEK_MS
  await playOnTablet(on, 480)
  await pressPlay(on)
  await wait(900)
  await pressPlay(on)
  await wait(SLOW_SEEK_MS)
  await expectSaved(on, 480, 'paused')

  await playOnTablet(on, 300, SECOND)
  await me.press(SECOND.title, 'player-screen')
  await wait(1200)
  phone.kill()
  await wait(500)
  expect(await savedPosition(on, SECOND)).toBe(50)
})

onPhones('a pause on the lock screen holds, however little is loaded, and a broken stream stays silent until the user presses play', async on => {
  const {me, phone} = on
  await openPlayer(on)
  await pressPlay(on)
  await me.hear(331)
  phone.pressOnLockScreen('pause')
  await me.silence()
  await wait(1000)
  expect(sounding(phone)?.source.uri).toBeUndefined()

  await pressPlay(on)
  const start = await me.hear(332)
  phone.connect(false)
  stream(phone).fail('The network connection was lost.')
  await me.see('Playback Error')
  phone.connect(true)
  conditionsOf(phone).seekMs = SLOW_SEEK_MS
  phone.turnTo('background')
  phone.turnTo('active')
  await wait(1000)
  expect(sounding(phone)?.source.uri).toBeUndefined()
  expect(await savedPosition(on)).toBeGreaterThan(50)
  phone.dialogs.pop()
  await pressPlay(on)
  await soundsLike(on, FIRST)
  expect(await me.hear(start)).toBeLessThan(start + 5)
})

onPhones('the pressed episode plays, also after others on a slow network, and the next one follows in the pocket', async on => {
  const {me, phone, backEnd} = on
  await openPlayer(on)
  await pressPlay(on)
  await me.hear(331)
  await playOnTablet(on, 300, SECOND)
  await me.press(SECOND.title, 'player-screen')
  await expect.poll(() => sounding(phone)?.source.uri, {interval: 5}).toContain(SECOND.id)
  expect(sounding(phone).currentTime, 'where it starts to sound').toBeGreaterThan(290)

  await backEnd.fault({match: '/media/', mode: 'delay', ms: 700, times: 0})
  await me.press(THIRD.title, 'player-screen')
  await me.press('Hide player button')
  await me.press(/^The Winter Timetable/)
  for (const {title} of [FIRST, SECOND]) await me.press(/^Play/, `episode-card-${title}`)
  await soundsLike(on, SECOND)
  await wait(1500)
  await soundsLike(on, SECOND)

  phone.turnTo('background')
  sounding(phone).currentTime = sounding(phone).duration - 3
  await soundsLike(on, THIRD)
})
