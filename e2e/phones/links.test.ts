import {setTimeout as sleep} from 'node:timers/promises'
import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {onPhones} from '../support/phones'

onPhones(
  'a link opens its show when it starts the application or recreates its screens, and its episode when the application is in the background',
  async ({me, phone}) => {
    await signIn(me)
    phone.openedBy = 'brimola://shows/otter-and-owl'
    await me.restart()
    await me.see('Otter and Owl', 'show-title')
    await me.press('Share')
    await expect.poll(() => phone.opened.at(-1)).toMatch(/\/l\/[\w-]+$/)

    phone.turnTo('background')
    phone.emit('url', {url: 'brimola://episodes/1001001'})
    phone.turnTo('active')
    await me.see('Boarding', 'episode-page-view')

    phone.openedBy = 'brimola://shows/the-long-ferry'
    phone.reopenScreens()
    await me.see('The Long Ferry', 'show-title')
    await me.press('Go Back')
    phone.reopenScreens()
    await me.see('New & Featured')
    await sleep(500) // long enough to follow a link
    await me.miss('The Long Ferry', 'show-title')
  },
)

onPhones('an episode whose link starts the application without a network plays as soon as there is one', async ({me, phone}) => {
  await signIn(me)
  phone.kill()
  phone.openedBy = 'brimola://player/1002040'
  phone.isOnline = false
  phone.start()
  await me.see("You're offline.")
  phone.connect(true)
  await me.see('Morning Ledger', 'player-screen')
  await me.hear(1)
})
