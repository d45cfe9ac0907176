import type {Page} from 'playwright-core'
import {button} from './signIn'

/** What waits in the player of free@example.com, at 55 %, and what stands around it in its show. All of them are 40 seconds long. */
export const OPENING = 'The Man Who Slept Standing'
export const SECOND = 'Mrs Oduya’s Umbrella'
export const THIRD = 'The Lounge Piano'
export const EPISODE_IDS = {[OPENING]: '1001011', [SECOND]: '1001012', [THIRD]: '1001013'}

export const mini = (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true')
export const shownTitle = (page: Page) => page.getByTestId('player-episode-title')
export const play = (page: Page) => page.getByTestId('player-play-pause-button-playing').locator('visible=true')
export const pause = (page: Page) => page.getByTestId('player-play-pause-button-paused').locator('visible=true')
export const second = (page: Page) => page.evaluate(() => document.querySelector('video')?.currentTime ?? 0)

/** Pauses, and tells where: in percent of an episode of 40 seconds. */
export async function stop(page: Page) {
  await pause(page).click()
  await play(page).waitFor()
  return (await second(page)) / 0.4
}

/** Raises the player with the episode that waits in the mini player. */
export async function raisePlayer(page: Page) {
  await mini(page).click()
  await shownTitle(page).getByText(OPENING).waitFor()
}

/** Drags the scrub bar's thumb to a share of the episode, and may hesitate there. */
export async function dragTo(page: Page, share: number, hesitateMs = 0) {
  await page.getByTestId('progress-bar').hover() // once nothing lies over it
  const bar = await page.getByTestId('progress-bar').boundingBox()
  if (!bar) throw new Error('There is no scrub bar')
  const at = (part: number) => [bar.x + bar.width * part, bar.y + bar.height / 2] as const
  await page.mouse.move(...at(0.1))
  await page.mouse.down()
  await page.mouse.move(...at(share), {steps: 20})
  await page.waitForTimeout(hesitateMs)
  await page.mouse.up()
}

/** Keeps the episode that is in the player. */
export async function download(page: Page) {
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await page.getByTestId('Downloaded').locator('visible=true').waitFor()
  await button(page, 'Close Menu Button').click()
}
