import {signIn} from '../support/hands'
import {everywhere} from '../support/phones'

everywhere('toasts are above the player, its menu and a picker', async ({me, backEnd}) => {
  await signIn(me)
  await backEnd.fault({match: '/media', mode: 'status', status: 404, times: 0})
  await me.press('The Man Who Slept Standing', 'miniplayer-title')
  await me.press('Show overflow')
  await me.press('Download', 'overflow-download-button')
  await me.see('Episode download unsuccessful.')
  await me.press('Close', '$toast-container-0')

  await backEnd.clearFaults()
  await backEnd.fault({match: '/media', mode: 'delay', ms: 2000, times: 0})
  await me.press('Download', 'overflow-download-button')
  await me.press('Go to Show')
  await me.press('Sort Options')
  await me.see('Episode successfully downloaded.')
  await me.press('Close', '$toast-container-0')
})
