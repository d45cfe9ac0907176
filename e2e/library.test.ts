import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {home, journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {download, mini, OPENING, pause} from './support/player'
import {button, openSignedIn, signIn, tab, text} from './support/signIn'

const USER = 'free@example.com'
const OPENING_ID = '1001011'

const titles = (page: Page) => page.getByTestId('downloaded-title').locator('visible=true').allTextContents()
const savedProgress = async (backEnd: BackEnd, episodeID: string) =>
  (await backEnd.user(USER)).history.find((entry: {episodeID: string}) => entry.episodeID === episodeID)?.percentageCompleted

async function openDownloads(page: Page) {
  await tab(page, 'My Library').click()
  await tab(page, 'Downloads').click()
}

async function swipeAway(page: Page, title: string) {
  const row = page.getByTestId('downloaded-episodes').filter({hasText: title})
  const {x, y, width} = (await row.boundingBox()) ?? {x: 0, y: 0, width: 0}
  await page.mouse.move(x + width / 2, y + 12)
  await page.mouse.down()
  await page.mouse.move(x + width / 2 - 40, y + 12, {steps: 8})
  await page.mouse.up()
  await button(page, `Remove ${title}`).click()
}

/** Opens the page of the current episode from the player's menu. */
async function openDetails(page: Page) {
  await mini(page).click()
  await page.getByTestId('player-show-overflow-button').click()
  await text(page, 'View Episode Details').click()
}

journey('automatic downloads can be played, marked and deleted offline, and the server is updated once the network is back', async ({page, backEnd}) => {
  const shows = ['1001', '1002', '1003']
  await backEnd.changeUser(USER, {follows: shows})
  await page.clock.install()
  await page.goto(home)
  await signIn(page, USER)
  await button(page, 'App Settings').click()
  await page.getByRole('switch', {name: 'Auto-Download New Episodes'}).click()
  const hasChecked = async (times: number) => (await backEnd.requests()).filter(({operation}) => operation === 'NewReleaseQuery').length === times
  await expect.poll(() => hasChecked(1)).toBe(true)

  const published: {id: string; title: string}[] = []
  for (const seriesID of shows) published.push((await backEnd.control('POST', '/test/catalogue', {publish: {seriesID}})) as (typeof published)[number])
  const [first, second, third] = published as [(typeof published)[number], (typeof published)[number], (typeof published)[number]]
  await backEnd.control('PUT', '/test/clock', {aheadSeconds: 3660})
  await page.clock.fastForward('01:01:00')
  await button(page, 'Close').click()
  await openDownloads(page)
  await expect.poll(() => titles(page), {timeout: 40_000}).toEqual([third.title, second.title, first.title])

  await loseNetwork(page)
  await page.getByTestId('downloaded-title').getByText(third.title).click()
  await pause(page).click()
  await button(page, 'Hide player button').click()
  await button(page, 'Details-button').first().click()
  await text(page, 'Mark as Played').click()
  await text(page, 'Mark as Unplayed').waitFor()
  await expect.poll(() => mini(page).count()).toBe(0)
  await button(page, 'Go Back').click()

  await swipeAway(page, third.title)
  await button(page, 'Undo').click()
  await expect.poll(() => titles(page)).toHaveLength(3)
  await swipeAway(page, third.title)
  await tab(page, 'Home').click()
  await page.clock.runFor(4000)
  await findNetwork(page)
  await expect.poll(() => savedProgress(backEnd, third.id), {timeout: 20_000}).toBe(100)
  await page.reload()
  await openDownloads(page)
  await expect.poll(() => titles(page)).toEqual([second.title, first.title])
  const isMedia = ({method, path}: {method: string; path: string}) => method === 'GET' && path.startsWith('/media/')
  const media = (await backEnd.requests()).filter(request => isMedia(request) && published.some(({id}) => request.path.includes(id)))
  expect(media.map(({path}) => path)).toHaveLength(3)
})

journey('switching off automatic downloads cancels a new episode that is still downloading', async ({page, backEnd}) => {
  await backEnd.changeUser(USER, {follows: ['1001']})
  await page.clock.install()
  await page.goto(home)
  await signIn(page, USER)
  await button(page, 'App Settings').click()
  const toggle = page.getByRole('switch', {name: 'Auto-Download New Episodes'})
  await toggle.click()
  await expect.poll(async () => (await backEnd.requests()).filter(({operation}) => operation === 'NewReleaseQuery').length).toBe(1)

  const {id} = (await backEnd.control('POST', '/test/catalogue', {publish: {seriesID: '1001'}})) as {id: string}
  await backEnd.fault({match: `/media/free/${id}`, mode: 'slow', bytesPerSecond: 2000, times: 0})
  await backEnd.control('PUT', '/test/clock', {aheadSeconds: 3660})
  const requestCount = async () => (await backEnd.requests()).filter(({method, path}) => method === 'GET' && path.startsWith(`/media/free/${id}`)).length
  await page.clock.fastForward('01:01:00')
  await expect.poll(requestCount).toBe(1)
  await toggle.click()
  await backEnd.clearFaults()
  await toggle.click()
  await page.waitForTimeout(1000)
  expect(await requestCount()).toBe(1)
})

journey('"Delete All" deletes the downloads in the list, in kids mode only those for children, and the settings delete all', async ({page, backEnd}) => {
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  await openSignedIn(page, 'plus@example.com')
  await mini(page).click()
  await download(page)
  await button(page, 'Hide player button').click()
  await button(page, 'Kids Home').click()
  await page.getByText('Otter and Owl', {exact: true}).locator('visible=true').first().click()
  const downloadButton = page.getByTestId('download').locator('visible=true').first()
  await backEnd.fault({match: '/media/', mode: 'status', status: 404, times: 0})
  await downloadButton.click()
  await text(page, 'Episode download unsuccessful.').waitFor()
  await backEnd.clearFaults()
  await downloadButton.click()
  await openDownloads(page)
  await expect.poll(() => titles(page)).toHaveLength(1)
  await button(page, 'Delete All').click()
  await button(page, 'Cancel').click()
  await expect.poll(() => titles(page)).toHaveLength(1)
  await button(page, 'Delete All').click()
  await button(page, 'Confirm').click()
  await text(page, 'Wi-fi, schmi-fi.').waitFor()
  await tab(page, 'Home').click()
  await button(page, 'Go Back').click()
  await button(page, 'All Content Home').click()
  await openDownloads(page)
  await expect.poll(() => titles(page)).toEqual(['The Bakery, 2:40'])

  await tab(page, 'Home').click()
  await button(page, 'App Settings').click()
  await button(page, /^Delete All Downloads/).click()
  await button(page, 'Confirm').click()
  await button(page, 'Close').click()
  await openDownloads(page)
  await text(page, 'Wi-fi, schmi-fi.').waitFor()
})

journey('an episode marked as played on one phone is marked on the other, which can undo that offline', async ({device, backEnd}) => {
  const [{page}, {page: other}] = [await device(), await device()]
  await openSignedIn(page, USER)
  await openSignedIn(other, USER)
  await openDetails(page)
  await button(page, /^Now Playing/).click()
  await text(page, 'Mark as Played').click()
  await expect.poll(() => mini(page).count()).toBe(0)
  await expect.poll(() => savedProgress(backEnd, OPENING_ID)).toBe(100)
  await button(page, 'Go Back').click()
  await expect.poll(() => page.getByTestId('container-Continue Listening').getByText(OPENING).count()).toBe(0)

  await openDetails(other)
  await text(other, 'Mark as Unplayed').waitFor()
  await expect.poll(() => mini(other).count()).toBe(0)
  await loseNetwork(other)
  await text(other, 'Mark as Unplayed').click()
  await text(other, 'Mark as Played').waitFor()
  await findNetwork(other)
  await expect.poll(() => savedProgress(backEnd, OPENING_ID), {timeout: 20_000}).toBe(0)
})

journey('a show that was followed on another phone appears in My Shows on the next visit', async ({page, backEnd}) => {
  await backEnd.changeUser(USER, {follows: ['1001']})
  await openSignedIn(page, USER)
  const shows = page.getByTestId('Favorites List').getByTestId('show-image')
  await expect.poll(() => shows.count()).toBe(1)
  // Each visit waits for its own response, since the next one would share a request that is still pending.
  for (const follows of [
    ['1001', '1003'],
    ['1001', '1003', '1002'],
  ]) {
    await tab(page, 'Home').click()
    await backEnd.changeUser(USER, {follows})
    await tab(page, 'My Library').click()
    await expect.poll(() => shows.count()).toBe(follows.length)
  }
})
