import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {livingRoom, playedThere} from '../support/phone/modules/outside'
import {onPhones} from '../support/phones'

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
  if (phone.os === 'ios') await me.press('Close')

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
