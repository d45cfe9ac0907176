import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {findFaults} from './support/axe'
import {home, journey} from './support/journey'
import {pause, second} from './support/player'
import {button, openSignedIn, text} from './support/signIn'

const OLDEST = 'The Price of an Empty Shelf'

const firstTitle = (page: Page) => page.getByTestId('episode-title').first()
/** The progress in an episode of 40 seconds. The player reports its position once a second. */
const percentageAt = (seconds: number) => expect.closeTo(seconds / 0.4, -1)
const listenUntil = (page: Page, end: number) => expect.poll(() => second(page), {timeout: 15_000}).toBeGreaterThan(end)

journey('a new user finds a show, sorts and follows it, listens, and later resumes where they left off', async ({page, backEnd}) => {
  const onServer = () => backEnd.user('new@example.com')
  await openSignedIn(page, 'new@example.com')
  await button(page, /^Morning Ledger/).click()
  await page.getByTestId('sort-button').click()
  await text(page, 'Oldest to Newest').click()
  await text(page, 'Unplayed').click()
  await button(page, 'Back button').click()
  await firstTitle(page).getByText(OLDEST).waitFor()
  await button(page, 'Add to favorites').click()

  await page.getByTestId(`episode-card-${OLDEST}`).getByRole('button', {name: /^Play/}).click()
  await listenUntil(page, 6)
  await pause(page).click()
  const pausedAt = await second(page)
  const entry = {episodeID: '1002001', percentageCompleted: percentageAt(pausedAt)}
  await expect.poll(onServer).toMatchObject({favorite: [{seriesID: '1002', status: 'active'}], history: [entry]})

  const later = await page.context().newPage()
  await page.close()
  await later.goto(home)
  await later.getByTestId('container-Popular Right Now').getByRole('button').first().scrollIntoViewIfNeeded()
  await later.getByTestId('container-New from Your Shows').waitFor()
  await later.getByTestId('continue-episode-title').getByText(OLDEST).click()
  await pause(later).waitFor()
  expect(await second(later)).toBeGreaterThan(pausedAt - 1)
  // Shorter playback does not change the saved position.
  await listenUntil(later, pausedAt + 11)
  await pause(later).click()
  const end = await second(later)
  await expect.poll(async () => (await onServer()).history).toMatchObject([{...entry, percentageCompleted: percentageAt(end)}])
})

journey('the same flow works with a keyboard and a screen reader', async ({page}) => {
  const focused = () => page.evaluate(() => document.activeElement?.ariaLabel || document.activeElement?.textContent || '')
  /** Presses Tab until this control has the focus, then Enter. */
  const press = async (name: RegExp) => {
    for (let tabs = 0; tabs < 60; tabs += 1) {
      await page.keyboard.press('Tab')
      if (name.test(await focused())) return page.keyboard.press('Enter')
    }
    throw new Error(`The keyboard does not reach ${name}`)
  }
  await openSignedIn(page)
  await button(page, /^We Bought a Fish/).waitFor()
  expect(await findFaults(page)).toEqual([])

  await press(/^The Winter Timetable/)
  await firstTitle(page).waitFor()
  expect(await findFaults(page)).toEqual([])
  await press(/^Remove from favorites/)
  const oldest = await firstTitle(page).textContent()
  await press(/^Sort Options/)
  await press(/^Newest to Oldest/)
  await press(/^Back button/)
  await expect.poll(() => firstTitle(page).textContent()).not.toBe(oldest)
  await press(/^Play remaining/)
  await pause(page).waitFor()
  expect(await findFaults(page)).toEqual([])
  await press(/^Hide player/)
  // The focus returns to the row that was played.
  await expect.poll(focused, {timeout: 5000}).toMatch(/^Pause/)
  await page.keyboard.press('Enter')
  await pause(page).waitFor({state: 'detached'})

  await press(/^Play remaining/)
  await press(/^Show overflow/)
  await press(/^View Episode Details/)
  // A new screen has the focus at its top.
  await expect.poll(focused).toMatch(/^The Long Ferry/)
})
