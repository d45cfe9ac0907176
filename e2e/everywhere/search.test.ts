import {signIn} from '../support/hands'
import {everywhere} from '../support/phones'

everywhere('the user finds an episode with three letters, finds it again among the recent ones, and browses a collection', async ({me}) => {
  await signIn(me)
  await me.press('Search')
  await me.type('Search Input', 'fer')
  await me.press('the long ferry', 'Autocomplete_Results')
  await me.press('Episodes')
  await me.press('Vey, at Last', 'Episodes List')
  await me.hear(2)
  await me.press('Hide player button')
  await me.type('Search Input', '')
  await me.see('Vey, at Last', 'Recent Results')
  await me.press('Cancel')
  await me.press('This Month’s Best')
  await me.see('Top 40 Episodes')
  await me.press('Go Back')
  await me.see('Ears Only')
})
