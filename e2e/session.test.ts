/*
 * Signs users out and in again, lets sessions expire and simulates troubled phones, then looks for
 * traces of the former user on the page, in later requests and in localStorage. A request number
 * read between the two users separates their traffic: nothing logged after it may contain the
 * former user's id. Faults are set just before the step they are meant to hit, because the steps
 * before it need working services.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {journey} from './support/journey'
import {button, chooseEmail, field, logOut, openSignedIn, signIn, tab, text} from './support/signIn'

/**
 * Matches visible titles only, so count() gives 0 also when a title is in the page but hidden.
 */
const lastPlayed = (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true')

journey('a user who signs in after another gets none of their data, even from responses that were still pending', async ({page, backEnd}) => {
  await openSignedIn(page, 'free@example.com')
  await lastPlayed(page).waitFor()
  const formerEpisode = await lastPlayed(page).innerText()
  const {id: former} = await backEnd.user('free@example.com')

  // The reload sends the former user's requests, and their answers take two seconds, so they are
  // still on their way during the log-out.
  for (const match of ['/graphql', '/rest']) await backEnd.fault({match, mode: 'delay', ms: 2000, times: 0})
  await page.reload()
  await logOut(page)
  // Requests of the next user are to be answered at once, so that late answers for the former user
  // arrive after them and could overwrite their data.
  await backEnd.clearFaults()
  const signedOutAt = (await backEnd.requests()).at(-1)?.number

  await signIn(page, 'plus@example.com')
  await lastPlayed(page).waitFor()
  await page.waitForTimeout(2000) // until the last response for the former user has arrived
  expect(await lastPlayed(page).innerText()).not.toBe(formerEpisode)
  const later = await backEnd.requests(signedOutAt)
  expect(later.filter(request => JSON.stringify(request).includes(former))).toEqual([])
  // Confirms that the new user's data was requested at all; the empty list above would prove
  // little without it.
  expect(later.some(({operation}) => operation === 'GetCustomer')).toBe(true)
})

journey('a user’s data is not shown, sent or stored in the clear after another signs in, even if all services fail', async ({page, backEnd}) => {
  await openSignedIn(page, 'free@example.com')
  await lastPlayed(page).click()
  const formerEpisode = await page.getByTestId('player-episode-title').innerText()
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await page.getByTestId('Downloaded').locator('visible=true').waitFor()
  await button(page, 'Close Menu Button').click()
  await page.getByTestId('player-play-pause-button-playing').locator('visible=true').click()
  await button(page, 'Hide player button').click()
  await button(page, 'App Settings').click()
  // Switched off here so that the next user, who must find it on, would reveal a setting that was
  // carried over.
  await page.getByRole('switch', {name: 'Continuous Play'}).click()
  await button(page, 'Close').first().click() // the toast about the download has such a button too
  const {id: former} = await backEnd.user('free@example.com')
  await logOut(page)

  // The steps of signing in are written out because the faults have to start between the password
  // and the last press.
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
    // Gives each tab time to draw what it has, since the absence of a text cannot be waited for.
    await page.waitForTimeout(500)
    expect(await page.getByText(formerEpisode).count()).toBe(0)
  }
  expect(await lastPlayed(page).count()).toBe(0)
  await button(page, 'App Settings').click()
  // The settings cannot come from the failing server, so this is the value the app assumes for a
  // user it knows nothing about.
  expect(await page.getByRole('switch', {name: 'Continuous Play'}).isChecked()).toBe(true)
  expect((await backEnd.requests(signedOutAt)).filter(request => JSON.stringify(request).includes(former))).toEqual([])
  // Only keys that contain the former user's id may belong to them, and a download, which stores whose position it holds.
  const others = await page.evaluate(id => Object.entries(localStorage).filter(([key]) => !key.includes(id)), former)
  expect(others.filter(([, value]) => value.includes(former)).map(([key]) => key)).toEqual(['1/1001011'])
})

journey('an unfinished download is deleted when the user’s session ends, also while the application is closed', async ({page, backEnd}) => {
  const stored = () => page.evaluate(() => Object.keys(localStorage).filter(key => key.includes('1001011')))
  await openSignedIn(page, 'free@example.com')
  await lastPlayed(page).click()
  // At 2000 bytes per second the download is still unfinished when the session is revoked and the
  // page is reloaded.
  await backEnd.fault({match: '/media/free/1001011.mp3', mode: 'slow', bytesPerSecond: 2000, times: 0})
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  // Both entries must exist before the session ends, or their later absence would not show a
  // deletion.
  await expect.poll(stored).toHaveLength(2)
  await backEnd.changeUser('free@example.com', {revoke: true})
  await page.reload()
  await signIn(page, 'plus@example.com')
  await expect.poll(stored).toEqual([])
})

journey('a session that expires in the background shows an explanation, and the user can sign in again', async ({page, backEnd}) => {
  const setVisibility = (visibilityState: 'hidden' | 'visible') =>
    page.evaluate(state => {
      // Puts a property on the document that hides the browser's own. It must be configurable,
      // because the second call defines it again, and the event has to be sent by hand since
      // nothing else announces the change.
      Object.defineProperty(document, 'visibilityState', {value: state, configurable: true})
      document.dispatchEvent(new Event('visibilitychange'))
    }, visibilityState)

  await openSignedIn(page)
  await setVisibility('hidden')
  // Revoked while the page is hidden, so the app can discover it when it returns.
  await backEnd.changeUser('free@example.com', {revoke: true})
  await setVisibility('visible')
  await text(page, 'Welcome back! Your session ended, please log in.').waitFor()
  await button(page, "Let's Go!").click()
  await button(page, 'Back').click()
  await signIn(page)
  // The session made by the second sign-in must also survive a restart.
  await page.reload()
  await tab(page, 'Home').waitFor()
})

/**
 * Moves the server's clock instead of the phone's: at −5 × 3600 = −18,000 seconds, the phone is
 * five hours ahead of it.
 */
const clockIsAhead = (_page: Page, backEnd: BackEnd) => backEnd.control('PUT', '/test/clock', {aheadSeconds: -5 * 3600})
const storageIsFull = (page: Page) =>
  page.addInitScript(() => {
    // localStorage and sessionStorage share this prototype, so writes through setItem fail in both
    // while reading goes on working. The init script runs again after the reload, before the app's
    // own scripts.
    Storage.prototype.setItem = () => {
      throw new DOMException('No room', 'QuotaExceededError')
    }
  })

journey.for([
  ['whose clock is five hours ahead', clockIsAhead],
  ['whose storage is full', storageIsFull],
] as const)('a user of a phone %s can sign in and stays signed in after a restart', async ([_condition, simulate], {page, backEnd}) => {
  // Comes before the first page is opened, so that the sign-in already happens under the simulated
  // condition.
  await simulate(page, backEnd)
  await openSignedIn(page)
  await page.reload()
  await tab(page, 'Home').waitFor()
  await lastPlayed(page).waitFor()
})
