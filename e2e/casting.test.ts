import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, EPISODE_IDS, mini, OPENING, pause, play, raisePlayer, SECOND, shownTitle} from './support/player'
import {button, signIn} from './support/signIn'

type Receiver = {played: Record<string, {episode: string; state: string; position: number; rate: number} | null>}

const livingRoom = (page: Page) => page.evaluate(() => (window as unknown as {devices: {cast: {state: Receiver}}}).devices.cast.state.played['Living Room'])

/** What the living room plays, and whether the phone sounds too. */
async function heard(page: Page) {
  const {episode, state, rate} = (await livingRoom(page)) ?? {}
  return {episode, state, rate, onPhone: await page.evaluate(() => !document.querySelector('video')?.paused)}
}
const onReceiver = (title: keyof typeof EPISODE_IDS, state = 'playing', rate = 1) => ({episode: EPISODE_IDS[title], state, rate, onPhone: false})

journey('an evening: from the phone to the living room, on to the next episode, through a broken network and a restart, and back', async ({page, backEnd}) => {
  const onServer = async (title: keyof typeof EPISODE_IDS) => {
    const {history} = await backEnd.user('free@example.com')
    return history.find(({episodeID}: {episodeID: string}) => episodeID === EPISODE_IDS[title])?.percentageCompleted
  }
  // The phone is still buffering. The user wants to hear the episode all the same.
  await backEnd.fault({match: '/media', mode: 'slow', bytesPerSecond: 3000, times: 0})
  await page.goto(withDevices)
  await signIn(page)
  await raisePlayer(page)
  await play(page).click()
  await expect.poll(async () => (await heard(page)).onPhone).toBe(true)
  await button(page, 'Cast Audio').click()
  await page.getByRole('button', {name: 'Living Room', exact: true}).click()
  await expect.poll(() => heard(page)).toEqual(onReceiver(OPENING))
  await backEnd.clearFaults()

  await page.getByTestId('player-1x-button').click()
  await page.getByText('1.5x', {exact: true}).click()
  await expect.poll(() => heard(page)).toEqual(onReceiver(OPENING, 'playing', 1.5))
  await dragTo(page, 0.25)
  await pause(page).click()
  await expect.poll(() => heard(page)).toEqual(onReceiver(OPENING, 'paused', 1.5))
  const {position: draggedTo = 0} = (await livingRoom(page)) ?? {}
  expect(draggedTo).toBeGreaterThan(9)
  expect(draggedTo, 'it came from the middle').toBeLessThan(20)
  await expect.poll(() => onServer(OPENING)).toEqual(expect.closeTo((100 * draggedTo) / 40, -1))
  await play(page).click()
  await page.getByTestId('player-skip-forward-button').locator('visible=true').click()

  await shownTitle(page).getByText(SECOND).waitFor()
  await expect.poll(() => heard(page)).toEqual(onReceiver(SECOND, 'playing', 1.5))
  await expect.poll(() => onServer(OPENING)).toBe(100)

  await pressDevice(page, 'cast', 'drop')
  await expect.poll(() => button(page, 'Google Cast Active').count()).toBe(1)
  expect(await heard(page)).toEqual(onReceiver(SECOND, 'playing', 1.5))

  await page.reload()
  await mini(page).getByText(SECOND).click()
  await pause(page).waitFor()
  await pressDevice(page, 'cast', 'pause')
  const {position: place = 0} = (await livingRoom(page)) ?? {}
  await expect.poll(() => onServer(SECOND)).toEqual(expect.closeTo((100 * place) / 40, -1))

  await pressDevice(page, 'cast', 'disconnect')
  await button(page, 'Cast Audio').waitFor()
  await play(page).click()
  await expect.poll(async () => (await heard(page)).onPhone).toBe(true)
  const second = await page.evaluate(() => document.querySelector('video')?.currentTime ?? 0)
  expect(Math.abs(second - place)).toBeLessThan(3)
})
