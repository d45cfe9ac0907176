import {signIn} from '../support/hands'
import {everywhere} from '../support/phones'

everywhere('the user downloads an episode, finds it in the library and plays it from its page', async ({me}) => {
  await signIn(me)
  await me.press(/^A Raise, and How to Ask, Morning Ledger/)
  await me.press('Show overflow')
  await me.press('Download', 'overflow-download-button')
  await me.see('Downloaded', 'overflow-download-button')
  await me.press('View Episode Details')
  await me.see('Mark as Played')
  await me.press('My Library')
  await me.see('Morning Ledger', 'Favorites List')
  await me.press('Downloads')
  await me.press('Details-button')
  await me.press(/^Now Playing Pause/)
  await me.silence()
  await me.press(/^Now Playing Play/)
  await me.hear(1)
  await me.press('Mark as Played')
  await me.silence()
})
