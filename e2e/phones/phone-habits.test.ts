import {setTimeout as sleep} from 'node:timers/promises'
import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {livingRoom, playedThere} from '../support/phone/modules/casting'
import {sounding, stream} from '../support/phone/modules/player'
import {statusBarOf} from '../support/phone/statusBar'
import {storeUnsentEvents} from '../support/phone/unsentEvents'
import {onPhones} from '../support/phones'

const FREE = 'free@example.com'

onPhones('going back leads from the player to its show, then to Home, and on Android out of the application', async ({me, phone}) => {
  await signIn(me)
  await me.press(/^Morning Ledger/)
  await me.press('The Man Who Slept Standing')
  await me.press('Playback speed 1x')
  await me.see('Playback Speed')
  if (phone.os === 'ios') {
    await me.press('Close')
    await me.press('Hide player button')
  } else {
    await me.back()
    await me.back()
  }
  await me.miss('Hide player button')
  await me.see('my shows')
  await me.back()
  await me.see('New & Featured')
  if (phone.os === 'ios') return
  await me.back()
  await expect.poll(() => phone.appState).toBe('background')
})

onPhones('the position reached in the background is saved on the server before the system can end the application', async ({me, phone, backEnd}) => {
  const savedPosition = async () => (await backEnd.user(FREE)).history.find(({episodeID}: {episodeID: string}) => episodeID === '1001011')?.percentageCompleted
  await signIn(me)
  const before = await savedPosition()
  await me.press('Play/Pause')
  const start = await me.hear(1)
  phone.turnTo('background')
  await me.hear(start + 11) // shorter playback does not change the saved position
  phone.pressOnLockScreen('pause')
  await expect.poll(savedPosition).toBeGreaterThan(before + 5)
})

onPhones('in the background the next episode follows, also while the server does not respond', async ({me, phone, backEnd}) => {
  await signIn(me)
  await me.press('Play/Pause')
  await me.hear(3)
  const {uri} = sounding(phone).source
  phone.turnTo('background')
  await backEnd.fault({match: 'ListeningHistoryByUserAndEpisodeMinimal', mode: 'delay', ms: 60_000, times: 0})
  sounding(phone).currentTime = 39
  await expect.poll(() => [uri, undefined].includes(sounding(phone)?.source.uri)).toBe(false)
})

onPhones('a phone that was put away without internet access plays the next episode if the internet is back by then', async ({me, phone, backEnd}) => {
  await signIn(me)
  await me.press('Play/Pause')
  await me.hear(1)
  const {uri} = sounding(phone).source
  sounding(phone).currentTime = 1
  for (const match of ['/graphql', '/rest']) await backEnd.fault({match, mode: 'drop', times: 0})
  await me.press(/^Second Wind/)
  await me.see("You're offline.")
  phone.turnTo('background')
  await backEnd.clearFaults()
  await sleep(6000) // until the next check
  sounding(phone).currentTime = 39
  await expect.poll(() => [uri, undefined].includes(sounding(phone)?.source.uri)).toBe(false)
})

onPhones('an episode keeps playing while the system recreates all screens, and no sheet stays open', async ({me, phone}) => {
  await signIn(me)
  await me.press('The Man Who Slept Standing', 'miniplayer-title')
  await me.press('Play/Pause', 'player-screen')
  await me.press('Playback speed 1x')
  await me.see('Playback Speed')
  const start = await me.hear(1)
  await phone.reopenScreens()
  expect(sounding(phone)?.currentTime).toBeGreaterThanOrEqual(start)
  await me.press('Hide player button')
  await me.press('Play/Pause')
  await me.silence()
})

onPhones('the lock screen shows the episode of the signed-in user, and nothing after the log-out, even if it never played', async ({me, phone}) => {
  const isShown = () => [...phone.players].some(player => player.showNowPlayingNotification)
  for (const plays of [false, true]) {
    await signIn(me)
    await expect.poll(() => [...phone.players].some(player => player.status === 'readyToPlay')).toBe(true)
    if (plays) {
      await me.press('Play/Pause')
      await me.hear(1)
    }
    expect(isShown()).toBe(true)
    await me.press('App Settings')
    await me.press('Log Out')
    await me.press('Log Out')
    await me.see("Let's Go!")
    expect(isShown()).toBe(false)
  }
})

onPhones('after a call that came while the stream was buffering, one press resumes playback', async ({me, phone}) => {
  await signIn(me)
  await me.press('Play/Pause')
  const start = await me.hear(1)
  const call = [() => stream(phone).starve(true), () => phone.pressOnLockScreen('pause'), () => stream(phone).starve(false)]
  for (const event of call) {
    event()
    await new Promise(resolve => setTimeout(resolve, 200))
  }
  await me.press('Play/Pause')
  await me.hear(start + 1)
})

onPhones('a user who has denied notifications and follows a show is led to the settings that allow them', async ({me, phone}) => {
  phone.allows = false
  await signIn(me)
  await me.press(/^Second Wind/)
  for (const answer of ['No Thanks', 'Yes']) {
    expect(phone.opened).toEqual([])
    await me.press('Add to favorites')
    await me.see('Want Reminders For New Episodes?')
    await me.press(answer)
    await me.press('Remove from favorites')
  }
  await expect.poll(() => phone.opened).toEqual(['settings:'])
})

onPhones('a screen reader announces why a log-in fails, at each press', async ({me, phone, backEnd}) => {
  await me.press("Let's Go!")
  await me.press('Sign In email')
  await me.type('Email Input', FREE)
  await me.press('Continue')
  for (const presses of [1, 2]) {
    await me.press('Log In')
    await expect.poll(() => phone.announced.filter(words => words === 'Enter your password')).toHaveLength(presses)
  }
  await me.type('Password Input', 'Wrong-1234')
  await me.press('Log In')
  await expect.poll(() => phone.announced).toContain('Login Unsuccessful. Incorrect username and/or password.')
  await backEnd.fault({match: 'userpool.InitiateAuth', mode: 'drop', times: 0})
  await me.press('Log In')
  await expect.poll(() => phone.announced).toContain('Something went wrong')
  await me.miss('Login Unsuccessful. Incorrect username and/or password.')
})

onPhones('on a Wi-Fi without internet access the offline notice shows once, until the connection is back', async ({me, phone, backEnd}) => {
  // The phone caches this file, which must not count as a response.
  await backEnd.control('PATCH', '/test/config', {reachability_url: 'http://localhost:4000/brimola/image/upload/v1/app/welcome.png'})
  await me.restart()
  await signIn(me)
  await me.see('New & Featured')
  const loseInternet = async (show: RegExp) => {
    await backEnd.fault({match: '/', mode: 'drop', times: 0})
    await me.press(show)
    await me.see("You're offline.")
  }
  await loseInternet(/^Second Wind/)
  await backEnd.clearFaults()
  await me.miss("You're offline.")
  await me.back()
  await loseInternet(/^Morning Ledger/)
  await me.press('Go to your downloads')
  await me.see('Wi-fi, schmi-fi.')
  await me.press('My Shows')
  await me.miss('Wi-fi, schmi-fi.')
  if (phone.os === 'android') await phone.reopenScreens()
  for (const tab of ['Home', 'Search', 'Home']) await me.press(tab)
  expect(me.texts()).not.toContain("You're offline.")
})

onPhones('on a phone that was left behind, a skip, the lock screen and a receiver continue from the newest position', async ({me, phone, backEnd}) => {
  /** Each episode lasts 40 seconds. */
  const playOnAnother = async (second: number) => {
    await new Promise(resolve => setTimeout(resolve, 2500)) // users don't switch phones faster than this
    await backEnd.changeUser(FREE, {history: [{episodeID: '1001011', percentageCompleted: second / 0.4}]})
  }
  const seeAt = (second: number, getPosition = () => sounding(phone)?.currentTime ?? 0) =>
    expect.poll(() => Math.abs(getPosition() - second) < 3, {timeout: 6000}).toBe(true)
  await signIn(me)
  await me.press('The Man Who Slept Standing', 'miniplayer-title')

  await playOnAnother(33)
  await me.press('Skips back button', 'player-screen')
  await me.press('Play/Pause', 'player-screen')
  await seeAt(18)

  phone.pressOnLockScreen('pause')
  await playOnAnother(31)
  await backEnd.fault({match: 'ListeningHistoryByUserAndEpisodeMinimal', mode: 'delay', ms: 3000, times: 0})
  phone.pressOnLockScreen('play')
  await seeAt(31)
  await backEnd.clearFaults()

  await me.press('Cast Audio', 'player-screen')
  if (phone.os === 'ios') await me.press('Google Cast')
  await me.press('Living Room')
  await expect.poll(() => playedThere(phone)).toEqual(['1001011', 'playing'])
  await me.press('Play/Pause', 'player-screen')
  await expect.poll(() => playedThere(phone)).toEqual(['1001011', 'paused'])
  await playOnAnother(27)
  await me.press('Skips back button', 'player-screen')
  await me.press('Play/Pause', 'player-screen')
  await seeAt(12, livingRoom(phone).getPosition)
})

onPhones('after hours of listening offline the next start is not delayed, and all events arrive once the network is back', async ({me, phone, backEnd}) => {
  await signIn(me)
  phone.connect(false)
  phone.kill()
  storeUnsentEvents(phone, 300)
  const writtenBefore = phone.writtenBytes
  phone.start()
  await me.see('My Library')
  expect(phone.writtenBytes - writtenBefore).toBeLessThan(1e6)
  phone.connect(true)
  const received = async () => (await backEnd.records({service: 'analytics', name: 'Offline'})).map(({properties}) => properties.n)
  await expect.poll(received).toEqual(Array.from({length: 300}, (_, n) => n))
})

onPhones('a user who starts offline is signed in even if the first read of each stored value fails', async ({me, phone}) => {
  await signIn(me)
  phone.connect(false)
  phone.kill()
  for (const name of [...phone.secrets.keys(), ...phone.records.keys()]) phone.failingReads.add(name)
  phone.start()
  await me.see('My Library')
})

onPhones('a new installation on iOS starts without a user, a damaged database on Android does not sign the user out', async ({me, phone}) => {
  await signIn(me)
  phone.kill()
  phone.records.clear() // iOS keeps the secrets of a deleted application
  phone.start()
  await me.see(phone.os === 'ios' ? "Let's Go!" : 'My Library')
})

onPhones('an episode that fails in the background says so when the user returns, and so does each later attempt', async ({me, phone, backEnd}) => {
  await signIn(me)
  await me.press('Play/Pause')
  await me.hear(1)
  await backEnd.fault({match: '/media', mode: 'status', status: 404, times: 0})
  phone.turnTo('background')
  sounding(phone).currentTime = 39
  await me.silence()
  await sleep(3000)
  phone.turnTo('active')
  for (const _attempt of [1, 2]) {
    await me.see('Playback Error')
    await me.press('OK')
    await me.press('Play/Pause')
  }
  await me.see('Playback Error')
})

onPhones('the clock can be read on the dark screens', async ({me, phone}) => {
  const expectLightClock = () => expect.poll(() => statusBarOf(phone)).toEqual({isLight: true, isHidden: false})
  await me.see("Let's Go!")
  await expectLightClock()
  await signIn(me)
  await expectLightClock()
  await me.press('App Settings')
  await me.see('Continuous Play')
  await expectLightClock()
})

onPhones('on a full disk users can sign in and listen, and learn that a download fails', async ({me, phone, backEnd}) => {
  const savedPosition = async () => (await backEnd.user(FREE)).history.find(({episodeID}: {episodeID: string}) => episodeID === '1001011')?.percentageCompleted
  phone.isDiskFull = true
  await signIn(me)
  const before = await savedPosition()
  await me.press('Play/Pause')
  await me.hear((await me.hear(1)) + 11)
  await me.press('Play/Pause')
  await expect.poll(savedPosition).toBeGreaterThan(before + 5)
  await me.press(/^The Winter Timetable/)
  await me.press('Download the episode')
  await me.see('Episode download unsuccessful.')
})
