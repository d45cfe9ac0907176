import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {download, dragTo, EPISODE_IDS, mini, OPENING, pause, play, raisePlayer, SECOND, second, THIRD} from './support/player'
import {button, openSignedIn} from './support/signIn'

const OTHERS = [SECOND, THIRD]

async function open(page: Page, title: string) {
  await button(page, `Play ${title}`).click()
  await page.getByTestId('player-episode-title').getByText(title, {exact: true}).waitFor()
  await pause(page).waitFor()
}

/** Plays long enough for the player to report its position. */
async function listen(page: Page) {
  await pause(page).waitFor()
  const start = await second(page)
  await expect.poll(() => second(page)).toBeGreaterThan(start + 1.5)
}

/** Counts the images that were loaded from the device. */
const storedImages = (page: Page, testID: string) =>
  page
    .getByTestId(testID)
    .locator('img')
    .evaluateAll(images => (images as HTMLImageElement[]).filter(({src, naturalWidth}) => src.startsWith('blob:') && naturalWidth > 0).length)

const savedSince = async (backEnd: {requests(after: number): Promise<{operation?: string; variables?: unknown}[]>}, number: number) =>
  (await backEnd.requests(number))
    .filter(({operation}) => operation === 'SetListeningHistories')
    .map(({variables}) => (variables as {input: {items: {episodeID: string}[]}}).input.items.map(({episodeID}) => episodeID))

journey('three downloads can be played after an offline start, and one request saves their progress when the network is back', async ({page, backEnd}) => {
  await openSignedIn(page)
  await mini(page).click()
  await download(page)
  for (const title of OTHERS) {
    await open(page, title)
    await download(page)
  }
  await pause(page).click()
  await play(page).waitFor()

  await loseNetwork(page)
  await page.reload()
  await button(page, 'Go to your downloads').click()
  await expect.poll(() => storedImages(page, 'downloaded-episodes')).toBe(3)
  // The progress at the pause may still have been saved when the network was lost.
  const lastRequest = (await backEnd.requests()).at(-1)?.number ?? 0
  await page.getByTestId('downloaded-title').getByText(OPENING).click()
  await expect.poll(() => storedImages(page, 'player-artwork')).toBe(1)
  for (const title of OTHERS) {
    await dragTo(page, 0.4)
    await open(page, title)
  }
  await dragTo(page, 0.4)
  await pause(page).click()
  await play(page).click()

  await findNetwork(page)
  await expect.poll(() => savedSince(backEnd, lastRequest), {timeout: 20_000}).toEqual([Object.values(EPISODE_IDS)])
  await pause(page).waitFor()
})

journey('an episode that is downloaded during playback continues from the device when the network is lost', async ({page, backEnd}) => {
  // Longer than a browser buffers.
  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id: EPISODE_IDS[OPENING], fields: {duration: 7200, durationPlus: 7200}}})
  await openSignedIn(page)
  await raisePlayer(page)
  await play(page).click()
  await pause(page).waitFor()
  await download(page)
  await loseNetwork(page)
  await dragTo(page, 0.9)
  await expect.poll(() => second(page)).toBeGreaterThan(0.85 * 7200)
  await listen(page)
})

journey('opening the downloads during a network retry cancels the episode that waited for it', async ({page}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await button(page, `Play ${SECOND}`).waitFor()
  await loseNetwork(page)
  await button(page, `Play ${SECOND}`).click()
  const response = page.waitForResponse('**/ping')
  await page.route('**/ping', async route => {
    await page.waitForTimeout(400)
    await route.fulfill({status: 204})
  })
  await button(page, 'Retry').click()
  await button(page, 'Go to your downloads').click()
  await findNetwork(page)
  await response
  await page.waitForTimeout(1000)
  expect(await mini(page).innerText()).toBe(OPENING)
})
