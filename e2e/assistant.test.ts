/*
 * Plays through account linking in the browser, from the assistant's page through the application
 * to the redirect that the assistant receives. One journey agrees after logging in, then opens the
 * same link again while still logged in and cancels. Both times getRedirect reads the outcome from
 * the page that opens, and the application must return to Home.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {home, journey} from './support/journey'
import {button, logIn, tab} from './support/signIn'

/** Presses a button and returns what the assistant's redirect page has received. */
async function getRedirect(page: Page, press: string) {
  // Waiting for the new page starts before the click, since a page that opens at once would
  // otherwise be missed.
  const [redirect] = await Promise.all([page.context().waitForEvent('page'), button(page, press).click()])
  const [code, state, error, genuine] = await Promise.all(['code', 'state', 'error', 'genuine'].map(id => redirect.locator(`#${id}`).innerText()))
  return {hasCode: code !== '', state, error, genuine}
}

journey('a user who agrees links a voice assistant after logging in, and one who cancels sends it an error', async ({page}) => {
  const link = `${home}?link=${encodeURIComponent('http://localhost:4000/l/assistant')}`
  await page.goto('http://localhost:4000/assistant') // creates the link
  // These characters have a meaning in URLs, so a single encoding mistake on the way would change
  // the state.
  const state = 'kitchen&speaker=1+1%20%'

  await page.goto(link)
  await button(page, "Let's Go!").click()
  await page.getByRole('alertdialog', {name: 'Please Log In'}).getByRole('button', {name: 'OK'}).click()
  await button(page, 'Sign In email').click()
  await logIn(page)
  expect(await getRedirect(page, 'agree - link accounts')).toEqual({hasCode: true, state, error: '', genuine: 'yes'})
  await tab(page, 'Home').waitFor()

  await page.goto(link)
  expect(await getRedirect(page, 'cancel')).toEqual({hasCode: false, state, error: 'access_denied', genuine: 'no'})
  await tab(page, 'Home').waitFor()
})
