import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, EPISODE_IDS, mini, pause, play, raisePlayer, SECOND, shownTitle, THIRD} from './support/player'
import {button, openSignedIn, signIn, text} from './support/signIn'

/** The ID of the playing episode, or null while paused, and the position in seconds. */
const playback = (page: Page) =>
  page.evaluate(() => {
    const element = document.querySelector('video')
    return {id: element?.paused ? null : element?.currentSrc.match(/(\w+)\.mp3/)?.[1], second: element?.currentTime ?? 0}
  })

journey('a user who closes the browser while an episode plays resumes it in another browser', async ({page, device, backEnd}) => {
  const SAVED_EVERY = 3
  await backEnd.control('PUT', '/test/config', {settings: {audioplayer_save_progress_interval_seconds: SAVED_EVERY}})
  await openSignedIn(page)
  await raisePlayer(page)
  await button(page, `Play ${SECOND}`).click()
  await pause(page).waitFor()
  await dragTo(page, 0.3)
  await expect.poll(async () => (await playback(page)).second, {timeout: 15_000}).toBeGreaterThan(12 + 1.5 * SAVED_EVERY)
  const {second} = await playback(page)
  await page.close()

  const {page: another} = await device()
  await openSignedIn(another)
  await another.getByTestId('miniplayer-title').locator('visible=true').getByText(SECOND).waitFor()
  await expect.poll(async () => (await playback(another)).second).toBeGreaterThan(second - SAVED_EVERY - 2)
})

journey('after three quick presses on a slow network the last episode plays, and one that is paused while it loads does not', async ({page, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page)
  await raisePlayer(page)
  await backEnd.fault({match: 'GetEpisode', variables: {id: EPISODE_IDS[SECOND]}, mode: 'delay', ms: 2000})
  await backEnd.fault({match: 'GetEpisode', mode: 'delay', ms: 700, times: 0})
  for (const title of [SECOND, THIRD, SECOND]) await button(page, `Play ${title}`).click()
  await pause(page).waitFor()
  await page.waitForTimeout(2000) // until the first response has arrived too
  expect((await playback(page)).id).toBe(EPISODE_IDS[SECOND])
  expect(await shownTitle(page).innerText()).toBe(SECOND)
  expect(await page.getByTestId('playlist-nextepisode-title-').first().innerText()).toBe(THIRD)

  await backEnd.clearFaults()
  await backEnd.fault({match: `/media/free/${EPISODE_IDS[THIRD]}`, mode: 'delay', ms: 1000})
  await button(page, `Play ${THIRD}`).click()
  await shownTitle(page).getByText(THIRD).waitFor()
  await pressDevice(page, 'player', 'pause') // on the lock screen
  await page.waitForTimeout(2000)
  expect((await playback(page)).id).toBeNull()
})

journey('a broken stream shows one error, and the next press of play recovers', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await backEnd.fault({match: `/media/free/${EPISODE_IDS[SECOND]}`, mode: 'status', status: 401, times: 0})
  await button(page, `Play ${SECOND}`).click()
  await page.getByRole('alertdialog', {name: 'Playback Error'}).getByRole('button', {name: 'OK'}).click()
  await backEnd.clearFaults()
  await play(page).click()
  await pause(page).waitFor()
  expect((await playback(page)).id).toBe(EPISODE_IDS[SECOND])
  expect(await page.getByRole('alertdialog').count()).toBe(0)
})

journey('dragging the progress bar seeks once, and an episode that ends is saved as played and followed by the next', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await button(page, `Play ${SECOND}`).click()
  await pause(page).waitFor()
  await page.evaluate(() => {
    const element = document.querySelector('video')
    const count = () => Object.assign(window, {seeks: ((window as {seeks?: number}).seeks ?? 0) + 1})
    element?.addEventListener('seeking', count)
    element?.addEventListener('ended', () => element.removeEventListener('seeking', count))
  })
  await dragTo(page, 0.9)
  await shownTitle(page).getByText(THIRD).waitFor()
  expect(await page.evaluate(() => (window as {seeks?: number}).seeks)).toBe(1)
  await expect.poll(async () => (await playback(page)).id).toBe(EPISODE_IDS[THIRD])
  const saved = async () =>
    (await backEnd.user('free@example.com')).history.find(({episodeID}: {episodeID: string}) => episodeID === EPISODE_IDS[SECOND])?.percentageCompleted
  await expect.poll(saved).toBe(100)
})

journey('when an episode ends during a drag, the drag does not seek in the next one', async ({page}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await button(page, `Play ${SECOND}`).click()
  await pause(page).waitFor()
  await dragTo(page, 0.95)
  await dragTo(page, 0.7, 4000)
  expect(await shownTitle(page).innerText()).toBe(THIRD)
  await page.waitForTimeout(500) // long enough for a seek
  expect((await playback(page)).second).toBeLessThan(15)
})

journey('after a loss of the network in the background the next episode plays, and the one after it comes with a battery warning', async ({page}) => {
  await page.goto(withDevices)
  await signIn(page)
  await raisePlayer(page)
  await button(page, `Play ${SECOND}`).click()
  await pause(page).waitFor()
  await dragTo(page, 0.8)
  await setDevice(page, 'network', {connection: 'none'})
  await pressDevice(page, 'phone', 'background')
  await setDevice(page, 'network', {connection: 'wifi'})
  await expect.poll(async () => (await playback(page)).id, {timeout: 15_000}).toBe(EPISODE_IDS[THIRD])

  // Android would stop playback in the background: a warning comes first.
  await setDevice(page, 'phone', {restricted: true})
  await pressDevice(page, 'phone', 'active')
  await pause(page).click()
  await page.getByTestId('playlist-nextepisode-title-').first().click()
  await button(page, 'close').click()
  await play(page).click()
  await pause(page).waitFor()
})

journey('a download on a full disk shows an error, and a retry succeeds once there is space', async ({page}) => {
  await page.goto(withDevices)
  await signIn(page)
  await raisePlayer(page)
  const setDiskFull = (diskFull: boolean) => setDevice(page, 'downloads', {diskFull})

  await setDiskFull(true)
  for (const answer of ['Storage settings', 'Close']) {
    await page.getByTestId('player-show-overflow-button').click()
    await page.getByTestId('download').locator('visible=true').click()
    await page.getByRole('dialog', {name: 'Insufficient storage'}).getByRole('button', {name: answer, exact: true}).click()
    if (answer !== 'Close') await page.getByRole('button', {name: 'Done', exact: true}).click()
  }
  await setDiskFull(false)
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  await page.getByTestId('Downloaded').locator('visible=true').waitFor()
})

journey('when the subscription ends during an exclusive episode, the episode plays to its end and none follows', async ({page, backEnd}) => {
  const PLUS = 'plus@example.com'
  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id: '1005001', fields: {duration: 300, durationPlus: 300}}})
  await openSignedIn(page, PLUS)
  await mini(page).click()
  await play(page).click()
  const next = page.getByTestId('playlist-nextepisode-title-')
  await next.first().waitFor()
  await backEnd.changeUser(PLUS, {entitlement: 'free'})
  await expect.poll(() => next.count()).toBe(0)
  await page.getByTestId('player-series-title').click()
  await page.getByTestId('download').locator('visible=true').first().click()
  await text(page, 'This episode is for Brimola+ listeners.').waitFor()
  expect((await playback(page)).id).toBe('1005001')

  await mini(page).click()
  await pause(page).hover() // waits until the player has finished opening
  await dragTo(page, 0.99)
  await mini(page).waitFor({state: 'hidden'})
  const entry = async () => (await backEnd.user(PLUS)).history.find(({episodeID}: {episodeID: string}) => episodeID === '1005001')
  await expect.poll(entry).toMatchObject({percentageCompleted: 100})
})

journey('a stream that arrives after its timeout does not start to play', async ({page, backEnd}) => {
  await page.clock.install()
  await openSignedIn(page)
  await raisePlayer(page)
  await backEnd.fault({match: `/media/free/${EPISODE_IDS[SECOND]}`, mode: 'delay', ms: 3000})
  await button(page, `Play ${SECOND}`).click()
  await page.waitForFunction(id => document.querySelector('video')?.currentSrc.includes(id), EPISODE_IDS[SECOND])
  await page.clock.fastForward(21_000)
  await page.getByRole('alertdialog', {name: 'Playback Error'}).waitFor()
  await page.waitForFunction(() => document.querySelector('video')?.readyState)
  await page.waitForTimeout(1000)
  expect((await playback(page)).id).toBeNull()

  await button(page, 'OK').click()
  await play(page).click()
  await expect.poll(async () => (await playback(page)).id).toBe(EPISODE_IDS[SECOND])
})
