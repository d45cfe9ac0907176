import {everywhere} from '../support/phones'
import {signIn} from '../support/roads'

everywhere('a listener keeps an episode, finds it in their library, and plays it from its page', async ({me}) => {
  await signIn(me)
  await me.press(/^Morning Ledger/)
  await me.press('A Raise, and How to Ask', 'episode-card-A Raise, and How to Ask')
  await me.press('Download', 'episode-page-view')
  await me.see('Downloaded', 'episode-page-view')
  await me.press('My Library')
  await me.see('Morning Ledger', 'Favorites List')
  await me.press('Downloads')
  await me.press('Details-button')
  await me.press(/^Continue Listening Play/, 'episode-page-view')
  await me.hear(1)
  await me.press('Hide player button')
  await me.press('Mark as Played')
  await me.silence()
})
