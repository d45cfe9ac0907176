import type {Hands} from './hands'

/** From the welcome screen to Home. */
export async function signIn(me: Hands, address = 'free@example.com'): Promise<void> {
  await me.press("Let's Go!")
  await me.press('Sign In email')
  await me.type('Email Input', address)
  await me.press('Continue')
  await me.type('Password Input', 'Listen-1234')
  await me.press('Log In')
  await me.see('New & Featured')
}
