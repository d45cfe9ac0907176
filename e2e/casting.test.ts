import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, EPISODE_IDS, mini, OPENING, pause, play, raisePlayer, SECOND, shownTitle} from './support/player'
import {button, signIn} from './support/signIn'

type Receiver = {played: Record<string, {episode: string; state: string; position: number; rate: number} | null>}

const livingRoom = (page: Page) => page.evaluate(() => (window as unknown as {devices: {cast: {state: Receiver}}}).devices.cast.state.played['Living Room'])

/** What the receiver plays, and whether the phone plays too. */
async function playback(page: Page) {
  const {episode, state, rate} = (await livingRoom(page)) ?? {}
  return {episode, state, rate, onPhone: await page.evaluate(() => !document.querySelector('video')?.paused)}
}
const onReceiverOnly = (title: keyof typeof EPISODE_IDS, state = 'playing', rate = 1) => ({episode: EPISODE_IDS[title], state, rate, onPhone: false})

journey('casting continues after a lost connection and a restart, and the phone resumes where it ends', async ({page, backEnd}) => {
  const onServer = async (title: keyof typeof EPISODE_IDS) => {
    const {history} = await backEnd.user('free@example.com')
    return history.find(({episodeID}: {episodeID: string}) => episodeID === EPISODE_IDS[title])?.percentageCompleted
  }
  // Casting also starts while the phone is still buffering.
  await backEnd.fault({match: '/media', mode: 'slow', bytesPerSecond: 3000, times: 0})
  await page.goto(withDevices)
  await signIn(page)
  await raisePlayer(page)
  await play(page).click()
  await expect.poll(async () => (await playback(page)).onPhone).toBe(true)
  await button(page, 'Cast Audio').click()
  await page.getByRole('button', {name: 'Living Room', exact: true}).click()
  await expect.poll(() => playback(page)).toEqual(onReceiverOnly(OPENING))
  await backEnd.clearFaults()

  await page.getByTestId('player-1x-button').click()
  await page.getByText('1.5x', {exact: true}).click()
  await expect.poll(() => playback(page)).toEqual(onReceiverOnly(OPENING, 'playing', 1.5))
  await dragTo(page, 0.25)
  await pause(page).click()
  await expect.poll(() => playback(page)).toEqual(onReceiverOnly(OPENING, 'paused', 1.5))
  const {position: draggedTo = 0} = (await livingRoom(page)) ?? {}
  expect(draggedTo).toBeGreaterThan(9)
  expect(draggedTo, 'it was dragged back from the middle').toBeLessThan(20)
  await expect.poll(() => onServer(OPENING)).toEqual(expect.closeTo((100 * draggedTo) / 40, -1))
  await play(page).click()
  await page.getByTestId('player-skip-forward-button').locator('visible=true').click()

  await shownTitle(page).getByText(SECOND).waitFor()
  await expect.poll(() => playback(page)).toEqual(onReceiverOnly(SECOND, 'playing', 1.5))
  await expect.poll(() => onServer(OPENING)).toBe(100)

  await pressDevice(page, 'cast', 'drop')
  await expect.poll(() => button(page, 'Google Cast Active').count()).toBe(1)
  expect(await playback(page)).toEqual(onReceiverOnly(SECOND, 'playing', 1.5))

  await page.reload()
  await mini(page).getByText(SECOND).click()
  await pause(page).waitFor()
  await pressDevice(page, 'cast', 'pause')
  const {position: pausedAt = 0} = (await livingRoom(page)) ?? {}
  await expect.poll(() => onServer(SECOND)).toEqual(expect.closeTo((100 * pausedAt) / 40, -1))

  await pressDevice(page, 'cast', 'disconnect')
  await button(page, 'Cast Audio').waitFor()
  await play(page).click()
  await expect.poll(async () => (await playback(page)).onPhone).toBe(true)
  const second = await page.evaluate(() => document.querySelector('video')?.currentTime ?? 0)
  expect(Math.abs(second - pausedAt)).toBeLessThan(3)
})
