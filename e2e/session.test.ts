import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {journey} from './support/journey'
import {button, logOut, openSignedIn, signIn, tab, text} from './support/signIn'

const lastHeard = (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true')

journey('who signs in after somebody else gets nothing of theirs, though answers for them were still on their way', async ({page, backEnd}) => {
  await openSignedIn(page, 'free@example.com')
  await lastHeard(page).waitFor()
  const heardByFormer = await lastHeard(page).innerText()
  const {id: former} = await backEnd.listener('free@example.com')

  for (const match of ['/graphql', '/rest']) await backEnd.fault({match, mode: 'delay', ms: 2000, times: 0})
  await page.reload()
  await logOut(page)
  await backEnd.clearFaults()
  const signedOutAt = (await backEnd.requests()).at(-1)?.number

  await signIn(page, 'plus@example.com')
  await lastHeard(page).waitFor()
  await page.waitForTimeout(2000) // by now the last answer for the former listener has come
  expect(await lastHeard(page).innerText()).not.toBe(heardByFormer)
  const later = await backEnd.requests(signedOutAt)
  expect(later.filter(request => JSON.stringify(request).includes(former))).toEqual([])
  expect(later.some(({operation}) => operation === 'GetCustomer')).toBe(true)
})

journey('a session that ended in the background is explained, and signing in works', async ({page, backEnd}) => {
  const turn = (visibilityState: 'hidden' | 'visible') =>
    page.evaluate(state => {
      Object.defineProperty(document, 'visibilityState', {value: state, configurable: true})
      document.dispatchEvent(new Event('visibilitychange'))
    }, visibilityState)

  await openSignedIn(page)
  await turn('hidden')
  await backEnd.changeListener('free@example.com', {revoke: true})
  await turn('visible')
  await text(page, 'Welcome back! Your session ended, please log in.').waitFor()
  await button(page, "Let's Go!").click()
  await button(page, 'Back').click()
  await signIn(page)
  await page.reload()
  await tab(page, 'Home').waitFor()
})
