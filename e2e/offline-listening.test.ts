import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {button, openSignedIn} from './support/signIn'

/** The opening episode and the two that follow it. */
const EPISODES = {'The Man Who Slept Standing': '1001011', 'Mrs Oduya’s Umbrella': '1001012', 'The Lounge Piano': '1001013'}
const [FIRST, ...OTHERS] = Object.keys(EPISODES)

const play = (page: Page) => page.getByTestId('player-play-pause-button-playing').locator('visible=true')
const pause = (page: Page) => page.getByTestId('player-play-pause-button-paused').locator('visible=true')
const mini = (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true')

async function open(page: Page, title: string) {
  await button(page, `Play ${title}`).click()
  await page.getByTestId('player-episode-title').getByText(title, {exact: true}).waitFor()
  await pause(page).waitFor()
}

async function download(page: Page) {
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await page.getByTestId('Downloaded').locator('visible=true').waitFor()
  await button(page, 'Close Menu Button').click()
}

const savedSince = async (backEnd: {requests(after: number): Promise<{operation?: string; variables?: unknown}[]>}, number: number) =>
  (await backEnd.requests(number))
    .filter(({operation}) => operation === 'SetListeningHistories')
    .map(({variables}) => (variables as {input: {items: {episodeID: string}[]}}).input.items.map(({episodeID}) => episodeID))

journey('three downloads are heard after a start without a network, and one request tells the server once it is back', async ({page, backEnd}) => {
  await openSignedIn(page)
  await mini(page).click()
  await download(page)
  for (const title of OTHERS) {
    await open(page, title)
    await download(page)
  }
  // Back to the first one, which is then what was heard last.
  await button(page, 'Hide player button').click()
  await page
    .getByRole('button', {name: new RegExp(`^${FIRST}`)})
    .first()
    .click()
  await pause(page).click()
  await play(page).waitFor()

  const lastRequest = (await backEnd.requests()).at(-1)?.number ?? 0
  await loseNetwork(page)
  await page.reload()
  await button(page, 'Go to your downloads').click()
  await mini(page)
    .getByText(FIRST ?? '')
    .click()
  await play(page).click()
  for (const title of OTHERS) {
    await page.waitForTimeout(1500)
    await open(page, title)
  }
  await page.waitForTimeout(1500)
  await pause(page).click()
  await play(page).click()

  await findNetwork(page)
  await expect.poll(() => savedSince(backEnd, lastRequest), {timeout: 20_000}).toEqual([Object.values(EPISODES)])
  await pause(page).waitFor()
})
