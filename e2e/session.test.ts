import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {journey} from './support/journey'
import {button, chooseEmail, field, logOut, openSignedIn, signIn, tab, text} from './support/signIn'

const lastHeard = (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true')

journey('who signs in after somebody else gets nothing of theirs, though answers for them were still on their way', async ({page, backEnd}) => {
  await openSignedIn(page, 'free@example.com')
  await lastHeard(page).waitFor()
  const heardByFormer = await lastHeard(page).innerText()
  const {id: former} = await backEnd.user('free@example.com')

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

journey('on a phone that was somebody else’s nothing of theirs shows, is sent or can be found, though every service fails', async ({page, backEnd}) => {
  await openSignedIn(page, 'free@example.com')
  await lastHeard(page).click()
  const heard = await page.getByTestId('player-episode-title').innerText()
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await page.getByTestId('Downloaded').locator('visible=true').waitFor()
  await button(page, 'Close Menu Button').click()
  await page.getByTestId('player-play-pause-button-playing').locator('visible=true').click()
  await button(page, 'Hide player button').click()
  await button(page, 'App Settings').click()
  await page.getByRole('switch', {name: 'Continuous Play'}).click()
  await button(page, 'Close').first().click() // a toast tells of the download
  const {id: former} = await backEnd.user('free@example.com')
  await logOut(page)

  await chooseEmail(page)
  await field(page, 'Email Input').fill('plus@example.com')
  await button(page, 'Continue').click()
  await field(page, 'Password Input').fill('Listen-1234')
  const signedOutAt = (await backEnd.requests()).at(-1)?.number
  for (const match of ['/graphql', '/rest', '/search']) await backEnd.fault({match, mode: 'status', status: 500, times: 0})
  await button(page, 'Log In').click()

  await tab(page, 'Home').waitFor()
  for (const name of ['Search', 'My Library', 'Home']) {
    await tab(page, name).click()
    await page.waitForTimeout(500)
    expect(await page.getByText(heard).count()).toBe(0)
  }
  expect(await lastHeard(page).count()).toBe(0)
  await button(page, 'App Settings').click()
  expect(await page.getByRole('switch', {name: 'Continuous Play'}).isChecked()).toBe(true)
  expect((await backEnd.requests(signedOutAt)).filter(request => JSON.stringify(request).includes(former))).toEqual([])
  // What waits for the former listener's return lies under their id, and a download says whose place it keeps. Nothing else names them.
  const others = await page.evaluate(id => Object.entries(localStorage).filter(([key]) => !key.includes(id)), former)
  expect(others.filter(([, value]) => value.includes(former)).map(([key]) => key)).toEqual(['1/1001011'])
})

journey('a download ends with its listener, also when their session ended while the application was closed', async ({page, backEnd}) => {
  const stored = () => page.evaluate(() => Object.keys(localStorage).filter(key => key.includes('1001011')))
  await openSignedIn(page, 'free@example.com')
  await lastHeard(page).click()
  await backEnd.fault({match: '/media/free/1001011.mp3', mode: 'slow', bytesPerSecond: 2000, times: 0})
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await expect.poll(stored).toHaveLength(2)
  await backEnd.changeUser('free@example.com', {revoke: true})
  await page.reload()
  await signIn(page, 'plus@example.com')
  await expect.poll(stored).toEqual([])
})

journey('a session that ended in the background is explained, and signing in works', async ({page, backEnd}) => {
  const turn = (visibilityState: 'hidden' | 'visible') =>
    page.evaluate(state => {
      Object.defineProperty(document, 'visibilityState', {value: state, configurable: true})
      document.dispatchEvent(new Event('visibilitychange'))
    }, visibilityState)

  await openSignedIn(page)
  await turn('hidden')
  await backEnd.changeUser('free@example.com', {revoke: true})
  await turn('visible')
  await text(page, 'Welcome back! Your session ended, please log in.').waitFor()
  await button(page, "Let's Go!").click()
  await button(page, 'Back').click()
  await signIn(page)
  await page.reload()
  await tab(page, 'Home').waitFor()
})

const clockIsAhead = (_page: Page, backEnd: BackEnd) => backEnd.control('PUT', '/test/clock', {aheadSeconds: -5 * 3600})
const storageIsFull = (page: Page) =>
  page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException('No room', 'QuotaExceededError')
    }
  })

journey.for([
  ['whose clock is five hours ahead', clockIsAhead],
  ['whose storage is full', storageIsFull],
] as const)('a phone %s lets its listener in, also at the next start', async ([_what, happens], {page, backEnd}) => {
  await happens(page, backEnd)
  await openSignedIn(page)
  await page.reload()
  await tab(page, 'Home').waitFor()
  await lastHeard(page).waitFor()
})
