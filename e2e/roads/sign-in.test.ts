import {everywhere} from '../support/phones'

everywhere('a listener signs in and sees Home', async ({me}) => {
  await me.press("Let's Go!")
  await me.press('Sign In email')
  await me.type('Email Input', 'free@example.com')
  await me.press('Continue')
  await me.type('Password Input', 'Listen-1234')
  await me.press('Log In')
  await me.see('New & Featured')
})
