import {expect} from 'vitest'
import {playedThere} from '../support/phone/modules/outside'
import {onPhones} from '../support/phones'
import {signIn} from '../support/roads'

onPhones('the living room plays on what the phone played, then what is chosen there, and the phone takes it back', async ({me, phone}) => {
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
  expect(playedThere(phone), 'nobody has stopped it').toEqual(['1001013', 'playing'])

  const loudness = [...phone.players].flatMap(({showNowPlayingNotification, volume}) => (showNowPlayingNotification ? volume : []))
  expect(loudness, 'no sound escapes while the receiver is told').toEqual([0])
  // Android's lock screen shows a phone that stands still, and has only this button.
  phone.pressOnLockScreen(phone.os === 'ios' ? 'pause' : 'play')
  await expect.poll(() => playedThere(phone)).toEqual(['1001013', 'paused'])

  await me.press('Google Cast Active', 'player-screen')
  await me.press('Stop casting')
  await me.see('Cast Audio', 'player-screen')
  await me.silence()
  await me.press('Play/Pause', 'player-screen')
  expect(await me.hear(2)).toBeLessThan(5)
})
