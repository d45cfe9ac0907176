import type {Page} from 'playwright-core'
import {button} from './signIn'

/** The episode in the mini player of free@example.com, at 55 %, and the next two of its show. In tests each lasts 40 seconds. */
export const OPENING = 'The Man Who Slept Standing'
export const SECOND = 'Mrs Oduya’s Umbrella'
export const THIRD = 'The Lounge Piano'
export const EPISODE_IDS = {[OPENING]: '1001011', [SECOND]: '1001012', [THIRD]: '1001013'}

export const mini = (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true')
export const shownTitle = (page: Page) => page.getByTestId('player-episode-title')
export const play = (page: Page) => page.getByTestId('player-play-pause-button-playing').locator('visible=true')
export const pause = (page: Page) => page.getByTestId('player-play-pause-button-paused').locator('visible=true')
export const second = (page: Page) => page.evaluate(() => document.querySelector('video')?.currentTime ?? 0)

/** Pauses and returns the position, in percent of the 40 seconds. */
export async function stop(page: Page) {
  await pause(page).click()
  await play(page).waitFor()
  return (await second(page)) / 0.4
}

/** Opens the player from the mini player. */
export async function raisePlayer(page: Page) {
  await mini(page).click()
  await shownTitle(page).getByText(OPENING).waitFor()
}

/** Drags the thumb of the progress bar to a position from 0 to 1, and holds it there for a while. */
export async function dragTo(page: Page, share: number, hesitateMs = 0) {
  const scrubBar = page.getByTestId('player-screen').getByTestId('progress-bar')
  await scrubBar.hover() // waits until nothing covers it
  const bar = await scrubBar.boundingBox()
  if (!bar) throw new Error('There is no scrub bar')
  const at = (part: number) => [bar.x + bar.width * part, bar.y + bar.height / 2] as const
  await page.mouse.move(...at(0.1))
  await page.mouse.down()
  await page.mouse.move(...at(share), {steps: 20})
  await page.waitForTimeout(hesitateMs)
  await page.mouse.up()
}

/** Downloads the episode in the player. */
export async function download(page: Page) {
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await page.getByTestId('Downloaded').locator('visible=true').waitFor()
  await button(page, 'Close Menu Button').click()
}
