import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {home, journey} from './support/journey'
import {openScreen} from './support/screens'
import {button, field, logOut, openSignedIn, tab, text} from './support/signIn'

/** Presses a button that opens the provider's popup, and returns the popup. */
async function openProvider(page: Page, press: string) {
  const [popup] = await Promise.all([page.waitForEvent('popup'), button(page, press).click()])
  return popup
}

/** Chooses an account in the provider's popup. */
async function choose(page: Page, press: string, account: string) {
  const popup = await openProvider(page, press)
  const choice = popup.getByRole('button', {name: account})
  // The click closes the popup, which can make the click itself fail.
  await Promise.all([popup.waitForEvent('close'), choice.click().catch(() => undefined)])
}

const identitiesOf = async (backEnd: BackEnd, address: string) => ((await backEnd.user(address)).identity as {provider: string}[]).map(({provider}) => provider)

/** Returns the tokens that have leaked into storage, requests, analytics or the console. */
async function findLeaks(page: Page, backEnd: BackEnd, tokens: string[], log: string[]) {
  const stored = await page.evaluate(() => JSON.stringify(localStorage))
  const sent = JSON.stringify([await backEnd.requests(), await backEnd.records()])
  return tokens.filter(token => [stored, sent, ...log].some(text => text.includes(token)))
}

journey.for([
  ['Google', 'Google'],
  ['Apple', 'SignInWithApple'],
  ['Amazon', 'LoginWithAmazon'],
] as const)('a user signs up with %s, signs in again, and links an existing account', async ([name, provider], {page, backEnd}) => {
  const tokens: string[] = []
  const log: string[] = []
  page.on('console', message => log.push(message.text()))
  await page.exposeFunction('onToken', (token?: string) => token && tokens.push(token))
  await page.addInitScript("addEventListener('message', ({data}) => onToken(data?.token))")
  const press = `Sign In ${name}`
  await page.goto(home)
  await button(page, "Let's Go!").click()

  // Closing or cancelling the popup changes nothing.
  await (await openProvider(page, press)).close()
  await choose(page, press, 'Cancel')

  await choose(page, press, 'Nora')
  await button(page, 'Create Account').click()
  await tab(page, 'Home').waitFor()
  const {id} = await backEnd.user('nora@example.com')
  await logOut(page)
  await button(page, "Let's Go!").click()
  await text(page, `Last logged in with ${name}`).waitFor()
  await choose(page, press, 'Nora')
  await tab(page, 'Home').waitFor()
  expect((await backEnd.user('nora@example.com')).id).toBe(id)
  await logOut(page)

  // This email address already has an account with a password.
  await button(page, "Let's Go!").click()
  await choose(page, press, 'Frida')
  await field(page, 'Password Input').fill('Listen-1234')
  await button(page, 'Link Accounts').click()
  await text(page, 'Accounts Linked!').waitFor()
  await button(page, 'Start Listening').click()
  await tab(page, 'Home').waitFor()
  expect(await identitiesOf(backEnd, 'free@example.com')).toEqual([provider])
  expect(tokens).toHaveLength(3)
  expect(await findLeaks(page, backEnd, tokens, log)).toEqual([])
})

journey('an account linked to one provider cannot be taken over with another, and an invalid token does not sign in', async ({page, backEnd}) => {
  await page.goto(home)
  await button(page, "Let's Go!").click()
  await choose(page, 'Sign In Amazon', 'Gail')
  await text(page, 'Your Brimola account has been linked already. To continue, please log in with Google or your email.').waitFor()
  await button(page, 'Go Back To Log In').click()

  const forged = (await backEnd.control('POST', '/test/provider-token', {provider: 'Google', email: 'nora@example.com', kind: 'broken'})) as object
  await page.context().route('**/login/google*', async route => {
    if (route.request().method() === 'POST') await route.fulfill({json: forged})
    else await route.continue()
  })
  await choose(page, 'Sign In Google', 'Nora')
  await button(page, 'Try Again').click()
  await button(page, 'Return to Log In').click()
  await button(page, 'Sign In Google').waitFor()
  await expect(backEnd.user('nora@example.com')).rejects.toThrow('404')
  expect(await identitiesOf(backEnd, 'google@example.com')).toEqual(['Google'])
})

journey.for([
  ['valid', 'linked', {}, 'Accounts Linked!', ['Google']],
  ['forged', 'not linked', {kind: 'broken'}, 'Authentication Failed', []],
] as const)('with a %s token of a provider, the account that the user then signs in to is %s', async (row, {page, backEnd}) => {
  const [, , change, outcome, linked] = row
  const {token} = (await backEnd.control('POST', '/test/provider-token', {provider: 'Google', email: 'nora@example.com', ...change})) as {token: string}
  await page.goto(home)
  await button(page, "Let's Go!").waitFor()
  await openScreen(page, 'LoggedInSuccessThirdParty', {provider: 'Google', providerTokenParam: token})
  await text(page, 'Successfully logged in with: Google').waitFor()
  await button(page, 'Link Existing Brimola Account').click()
  await text(page, 'Make it easier to log in by linking your Google and Brimola accounts. You only need to do this once.').waitFor()
  await field(page, 'Email Input').fill('free@example.com')
  await field(page, 'Password Input').fill('Listen-1234')
  await button(page, 'Log In').click()
  await text(page, outcome).waitFor()
  expect(await identitiesOf(backEnd, 'free@example.com')).toEqual(linked)
})

journey('a user can link one provider at a time, and an unlinked one no longer signs in to the account', async ({page, backEnd}) => {
  const toggle = (name: string) => page.getByRole('switch', {name, exact: true}).locator('visible=true')
  const link = async (name: string) => {
    await toggle(name).click()
    await choose(page, 'Link Account', 'Nora')
    await text(page, `${name} Account Linked!`).waitFor()
    await button(page, 'Close').click()
  }
  await openSignedIn(page)
  await button(page, 'App Settings').click()
  await text(page, 'My Account').click()
  // The change succeeds even if its response is lost.
  for (const match of ['LinkFederatedIdentity', 'DeleteFederatedIdentity']) await backEnd.fault({match, mode: 'cut'})
  await link('Google')
  await expect.poll(() => toggle('Apple').isDisabled()).toBe(true)
  await toggle('Google').click()
  await button(page, 'Unlink Account').click()

  // A user who leaves the page while linking sees the result on return.
  await toggle('Apple').click()
  await backEnd.fault({match: 'LinkFederatedIdentity', mode: 'delay', ms: 2000})
  await choose(page, 'Link Account', 'Nora')
  await button(page, 'Back').click()
  await text(page, 'My Account').click()
  await text(page, 'Apple Account Linked!').waitFor()
  await button(page, 'Close').click()
  await expect.poll(() => toggle('Apple').isChecked()).toBe(true)
  expect(await identitiesOf(backEnd, 'free@example.com')).toEqual(['SignInWithApple'])
  expect(await text(page, 'Something went wrong.').count()).toBe(0)

  await button(page, 'Back').click()
  await button(page, 'Close').click()
  await logOut(page)
  await button(page, "Let's Go!").click()
  await choose(page, 'Sign In Google', 'Nora')
  await text(page, 'Almost there!').waitFor()
})

journey('events of the signed-out screens have no user id after a log-out or a failed sign-up', async ({page, backEnd}) => {
  await openSignedIn(page)
  const {id} = await backEnd.user('free@example.com')
  await logOut(page)
  await button(page, "Let's Go!").click()
  await choose(page, 'Sign In Google', 'Nora')
  await backEnd.fault({match: 'userpool.RespondToAuthChallenge', mode: 'drop', times: 0})
  await button(page, 'Create Account').click()
  await text(page, 'Something went wrong').waitFor()
  await button(page, 'Back').click()

  const sinceLogOut = async () => {
    const events = await backEnd.records({service: 'analytics', kind: 'event'})
    return events
      .slice(events.findIndex(({name}) => name === 'Log-Out'))
      .filter(({name}) => ['Log-Out', 'Screen-Viewed'].includes(name))
      .map(({properties, user}) => [properties.screen_name, user])
  }
  const [logOutEvent, welcome, options] = [
    [undefined, id],
    ['Welcome', null],
    ['Login or Signup', null],
  ]
  await expect.poll(sinceLogOut).toEqual([logOutEvent, welcome, options, options])
})
