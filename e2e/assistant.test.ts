import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {home, journey} from './support/journey'
import {button, logIn, tab} from './support/signIn'

/** What the assistant's own page has received, at the address that it named. */
async function answerTo(page: Page, press: string) {
  const [answer] = await Promise.all([page.context().waitForEvent('page'), button(page, press).click()])
  const [code, state, error, genuine] = await Promise.all(['code', 'state', 'error', 'genuine'].map(id => answer.locator(`#${id}`).innerText()))
  return {hasCode: code !== '', state, error, genuine}
}

journey('a voice assistant gets its code from whoever agrees, after the log-in, and a refusal from whoever does not', async ({page}) => {
  const link = `${home}?link=${encodeURIComponent('http://localhost:4000/l/assistant')}`
  await page.goto('http://localhost:4000/assistant') // the assistant makes its link when somebody asks for it
  const state = 'kitchen&speaker=1+1%20%'

  await page.goto(link)
  await button(page, "Let's Go!").click()
  await page.getByRole('alertdialog', {name: 'Please Log In'}).getByRole('button', {name: 'OK'}).click()
  await button(page, 'Sign In email').click()
  await logIn(page)
  expect(await answerTo(page, 'agree - link accounts')).toEqual({hasCode: true, state, error: '', genuine: 'yes'})
  await tab(page, 'Home').waitFor()

  await page.goto(link)
  expect(await answerTo(page, 'cancel')).toEqual({hasCode: false, state, error: 'access_denied', genuine: 'no'})
  await tab(page, 'Home').waitFor()
})
