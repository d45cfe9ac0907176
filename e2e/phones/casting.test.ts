import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {livingRoom, playedThere} from '../support/phone/modules/casting'
import {type OnPhone, onPhones} from '../support/phones'

onPhones('the receiver continues the episode of the phone, then plays the next choice, and the phone resumes after casting', async ({me, phone}) => {
  await signIn(me)
  await me.press('The Man Who Slept Standing', 'miniplayer-title')
  await me.press('Play/Pause', 'player-screen')
  await me.hear(23)
  await me.press('Cast Audio', 'player-screen')
  if (phone.os === 'ios') await me.press('Google Cast')
  await me.press('Living Room')
  await expect.poll(() => playedThere(phone)).toEqual(['1001011', 'playing'])
  await me.silence()

  await me.press('The Lounge Piano', 'player-screen')
  await expect.poll(() => playedThere(phone)).toEqual(['1001013', 'playing'])
  await new Promise(resolve => setTimeout(resolve, 1500))
  expect(playedThere(phone), 'it keeps playing').toEqual(['1001013', 'playing'])

  const volumes = [...phone.players].flatMap(({showNowPlayingNotification, volume}) => (showNowPlayingNotification ? volume : []))
  expect(volumes, 'the phone is silent while the receiver loads the episode').toEqual([0])
  // Android's lock screen shows the phone's own player as paused, so "play" is its only button.
  phone.pressOnLockScreen(phone.os === 'ios' ? 'pause' : 'play')
  await expect.poll(() => playedThere(phone)).toEqual(['1001013', 'paused'])
  phone.pressOnLockScreen('play')
  await expect.poll(() => playedThere(phone)).toEqual(['1001013', 'playing'])

  await me.press('Google Cast Active', 'player-screen')
  await me.press('Stop casting')
  await me.see('Cast Audio', 'player-screen')
  await me.silence()
  await me.press('Play/Pause', 'player-screen')
  expect(await me.hear(2)).toBeLessThan(5)
})

onPhones('in the background a lost receiver reconnects, and the next episode follows', async ({me, phone}) => {
  const receiver = livingRoom(phone)
  await signIn(me)
  await me.press('Play/Pause')
  await me.hear(1)
  await me.press('Cast Audio')
  if (phone.os === 'ios') await me.press('Google Cast')
  await me.press('Living Room')
  await expect.poll(() => playedThere(phone)).toEqual(['1001011', 'playing'])
  phone.turnTo('background')

  receiver.connect(false)
  await new Promise(resolve => setTimeout(resolve, 200))
  receiver.connect(true)
  await expect.poll(receiver.isConnected, {timeout: 10_000}).toBe(true)

  // These presses could come from another phone, which might then choose the next episode before this one does.
  for (const button of ['paused', 'playing'] as const) {
    await new Promise(resolve => setTimeout(resolve, 300))
    receiver.press(button)
  }
  await new Promise(resolve => setTimeout(resolve, 300))
  receiver.endEpisode()
  await expect.poll(() => playedThere(phone), {timeout: 10_000}).toEqual(['1001012', 'playing'])
})

// ---- Where a receiver continues. Each episode lasts 40 seconds.

const FREE = 'free@example.com'
const wait = (seconds: number) => new Promise(resolve => setTimeout(resolve, seconds * 1000))

async function cast({me, phone}: Pick<OnPhone, 'me' | 'phone'>) {
  await me.press('Cast Audio')
  if (phone.os === 'ios') await me.press('Google Cast')
  await me.press('Living Room')
  await me.see('Google Cast Active')
}

/** The user has dragged the episode to this second on another phone. */
const playElsewhere = async ({backEnd}: OnPhone, second: number) => {
  await wait(2.5)
  await backEnd.changeUser(FREE, {history: [{episodeID: '1001011', percentageCompleted: second / 0.4}]})
}

/** Returns the second where the user is then. */
type Road = [title: string, run: (on: OnPhone) => Promise<number>, episode?: string]
const roads: Road[] = [
  [
    'the system has ended the application while it was casting',
    async ({phone}) => {
      phone.kill()
      livingRoom(phone).moveTo(30)
      phone.start()
      await wait(3)
      return 30
    },
  ],
  [
    'it was paused with its remote control after that',
    async ({phone}) => {
      phone.kill()
      livingRoom(phone).moveTo(30)
      livingRoom(phone).press('paused')
      phone.start()
      await wait(3)
      return 30
    },
  ],
  [
    'the Wi-Fi was gone for a moment',
    async ({phone}) => {
      livingRoom(phone).moveTo(25)
      livingRoom(phone).connect(false)
      await wait(1)
      livingRoom(phone).connect(true)
      await wait(2)
      return 25
    },
  ],
  [
    'the user has listened on the phone while it played on in an empty flat',
    async on => {
      const {me, phone} = on
      livingRoom(phone).moveTo(5)
      await wait(1)
      await me.press('Google Cast Active')
      await me.press('Disconnect')
      await me.press('Play/Pause')
      const second = await me.hear(17)
      await me.press('Play/Pause')
      livingRoom(phone).moveTo(30)
      await cast(on)
      await wait(1)
      return second
    },
  ],
  [
    'the session had ended without an error, and it played on',
    async on => {
      const {me, phone} = on
      await me.press('Google Cast Active')
      await me.press('Disconnect')
      livingRoom(phone).moveTo(30)
      livingRoom(phone).press('paused')
      await cast(on)
      return 30
    },
  ],
  [
    'a tablet, which has gone on elsewhere, casts to it',
    async on => {
      livingRoom(on.phone).moveTo(12)
      await on.me.press('Play/Pause')
      await playElsewhere(on, 25)
      const tablet = on.addPhone()
      await signIn(tablet.me)
      await cast(tablet)
      await tablet.me.press('Play/Pause')
      return 25
    },
  ],
  [
    'a guest listens there',
    async on => {
      const {me, phone} = on
      await me.press('Google Cast Active')
      await me.press('Disconnect')
      livingRoom(phone).load('1002040', 5)
      await cast(on)
      await wait(3)
      return 5
    },
    '1002040',
  ],
]

for (const [title, run, episode = '1001011'] of roads) {
  onPhones(`a receiver continues the newest position: ${title}`, async on => {
    const {me, phone, backEnd} = on
    await signIn(me)
    await cast(on)
    await me.press('Play/Pause')
    await expect.poll(() => playedThere(phone)).toEqual(['1001011', 'playing'])
    await wait(1)
    const second = await run(on)
    if (playedThere(phone)?.[1] === 'paused') await me.press('Play/Pause')
    await expect.poll(() => playedThere(phone)).toEqual([episode, 'playing'])
    await wait(1)
    expect(livingRoom(phone).getStart()).toEqual(expect.closeTo(second, -0.6))
    await me.press('Play/Pause')
    await expect.poll(() => playedThere(phone)).toEqual([episode, 'paused'])
    if (episode !== '1001011') return
    const getSaved = async () => (await backEnd.user(FREE)).history.find(({episodeID}: {episodeID: string}) => episodeID === episode)?.percentageCompleted * 0.4
    await expect.poll(getSaved).toEqual(expect.closeTo(livingRoom(phone).getPosition(), -0.8))
  })
}
