import {setTimeout as sleep} from 'node:timers/promises'
import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {onPhones} from '../support/phones'

onPhones('a link opens its page once, whether the application runs, was ended by the system or only lost its screens', async ({me, phone}) => {
  const seeHome = async () => {
    await me.see('New & Featured')
    await sleep(500) // long enough to follow a link
    await me.see('New & Featured')
  }
  const restart = async (url?: string) => {
    phone.kill()
    phone.start(url)
  }
  await signIn(me)
  phone.removeFromRecentApps()
  for (const open of [restart, (url?: string) => phone.reopenScreens(url)]) {
    await open('brimola://shows/otter-and-owl')
    await me.see('Otter and Owl', 'show-title')
    await open()
    await seeHome()
    await open('brimola://shows/otter-and-owl')
    await me.see('Otter and Owl', 'show-title')
    await open('brimola://shows/the-long-ferry')
    await me.see('The Long Ferry', 'show-title')
  }
  await me.press('Share')
  await expect.poll(() => phone.opened.at(-1)).toMatch(/\/l\/[\w-]+$/)

  phone.turnTo('background')
  phone.openUrl('brimola://episodes/1001001')
  phone.turnTo('active')
  await me.see('Boarding', 'episode-page-view')
  await phone.reopenScreens()
  await seeHome()
})

onPhones('an episode whose link starts the application without a network plays as soon as there is one', async ({me, phone}) => {
  await signIn(me)
  phone.removeFromRecentApps()
  phone.isOnline = false
  phone.start('brimola://player/1002040')
  await me.see("You're offline.")
  phone.connect(true)
  await me.see('Morning Ledger', 'player-screen')
  await me.hear(1)
})
