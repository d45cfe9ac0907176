import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {sounding} from '../support/phone/modules/player'
import {statusBarOf} from '../support/phone/statusBar'
import {onPhones} from '../support/phones'

onPhones('a video fills the screen while the phone is in landscape, and its subtitles stay on for the next video', async ({me, phone}) => {
  await signIn(me, 'plus@example.com')
  phone.kill()
  phone.start('brimola:///player/1006004')
  await me.see('Full screen')
  await me.picture('upright')
  phone.hold('sideways')
  await me.see('Leave full screen')
  expect(phone.screen.width).toBeGreaterThan(phone.screen.height)
  await me.press('Audio and subtitles')
  await me.picture('languages')
  await me.press('Close languages')
  await me.press('Audio and subtitles')
  await me.press('English', 'player-subtitles')
  await expect.poll(() => sounding(phone)?.subtitleTrack?.language).toBe('en')
  expect(statusBarOf(phone).isHidden).toBe(true)
  await me.picture('sideways')
  await me.press('Show controls')
  await me.see('Leave full screen')

  phone.hold('upright')
  await me.press('Forty Clocks and a Parrot', 'player-screen')
  await expect.poll(() => sounding(phone)?.source.uri).toContain('1006005')
  await expect.poll(() => sounding(phone)?.subtitleTrack?.language).toBe('en')
  await me.press('Audio')
  await me.miss('Full screen')
  phone.hold('sideways')
  await me.see('Hide player button')
  expect(phone.screen.height).toBeGreaterThan(phone.screen.width)
})

onPhones('a promoted video controls the lock screen while it is open, and afterwards the episode does again', async ({me, phone}) => {
  await signIn(me)
  await me.press('Play/Pause')
  await me.hear(1)
  const {uri} = sounding(phone).source
  await me.press('Watch Now')
  await me.see('Pauses Video')
  await expect.poll(() => sounding(phone)?.source.uri).toContain('building-a-ferry')
  phone.pressOnLockScreen('pause')
  await me.press('Plays Video')
  await expect.poll(() => sounding(phone)?.source.uri).toContain('building-a-ferry')

  await me.picture('promoted')
  await me.press('Dismiss Video Player')
  await me.miss('Dismiss Video Player')
  phone.pressOnLockScreen('play')
  await expect.poll(() => sounding(phone)?.source.uri).toBe(uri)
})

onPhones('a promoted video can fill the screen, and starts again after its end', async ({me, phone}) => {
  await signIn(me)
  await me.press('Watch Now')
  await me.see('Pauses Video')
  await me.press('Show or hide the fullscreen button')
  await me.see('Toggle fullscreen')
  await me.picture('overlay')
  const video = sounding(phone)
  for (const play of [() => me.press('Plays Video'), () => phone.pressOnLockScreen('play')]) {
    video.currentTime = video.duration
    await me.see('Plays Video')
    await play()
    await expect.poll(() => sounding(phone)?.currentTime).toBeLessThan(3)
    await me.hear(1)
    await me.see('Pauses Video')
  }
})
