import {signIn} from '../support/hands'
import {everywhere} from '../support/phones'

everywhere('a user opens their account and their listening stats, and logs out', async ({me}) => {
  await signIn(me, 'plus@example.com')
  await me.press('App Settings')
  await me.press(/^My Account/)
  await me.see('Email: plus@example.com')
  await me.press('Back')
  await me.press('Listening Stats')
  await me.see('1,234')
  await me.press('Back button')
  for (const answer of ['Cancel', 'Log Out']) {
    await me.press('Log Out')
    await me.press(answer)
  }
  await me.see("Let's Go!")
})
