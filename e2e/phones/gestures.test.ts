import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {sounding} from '../support/phone/modules/player'
import {onPhones} from '../support/phones'

onPhones('the user drags the progress bar, pulls the player down, turns pages and swipes a download away', async ({me, phone}) => {
  await signIn(me)
  await me.press('The Man Who Slept Standing', 'miniplayer-title')
  await me.press('Play/Pause', 'player-screen')
  const start = await me.hear(1)
  await me.drag('Playback position', {x: -120}, 'player-screen')
  await expect.poll(() => sounding(phone)?.currentTime).toBeLessThan(start - 5)
  await me.press('Show overflow')
  await me.press('Download', 'overflow-download-button')
  await me.see('Downloaded', 'overflow-download-button')
  await me.press('Close Menu Button')
  await me.drag('Go to Show', {y: 300})
  await me.miss('Hide player button')

  await me.press('My Library')
  await me.drag('Morning Ledger', {x: -200}, 'Favorites List')
  await me.drag('The Man Who Slept Standing', {x: -80}, 'downloaded-title')
  await me.press('Remove The Man Who Slept Standing')
  await me.press('Undo')
  await me.see('The Man Who Slept Standing', 'downloaded-title')
})
