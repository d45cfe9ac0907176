import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, second} from './support/player'
import {button, signIn} from './support/signIn'

const VIDEO = '1006004'
const LAST_VIDEO = '1006005'
const AUDIO_ONLY = '1006001'

/** The visible video. */
const picture = (page: Page) => page.locator('video').locator('visible=true')
const segment = (page: Page, name: 'Audio' | 'Video') => page.getByRole('radio', {name, exact: true})
const fullScreenExit = (page: Page) => page.getByRole('button', {name: 'Leave full screen'})

const openEpisode = (page: Page, id: string) => page.goto(`${withDevices}&link=${encodeURIComponent(`brimola:///player/${id}`)}`)
const openPlus = async (page: Page, id: string) => {
  await page.goto(withDevices)
  await signIn(page, 'plus@example.com')
  await openEpisode(page, id)
}

journey('switching between video and audio leaves no gap, also in the background, and one saved position', async ({page, backEnd}) => {
  await openPlus(page, VIDEO)
  await picture(page).waitFor()
  await expect.poll(() => second(page), {message: 'it plays from the saved position'}).toBeGreaterThan(36.5)
  const start = await page.evaluate(() => {
    const element = document.querySelector('video') as HTMLVideoElement
    const gaps: string[] = []
    for (const name of ['pause', 'seeking', 'emptied']) element.addEventListener(name, () => gaps.push(name))
    Object.assign(window, {gaps})
    return element.currentTime
  })

  await segment(page, 'Audio').click()
  await picture(page).waitFor({state: 'hidden'})
  await pressDevice(page, 'phone', 'background')
  // Shorter playback does not change the saved position.
  await expect.poll(() => second(page), {timeout: 15_000}).toBeGreaterThan(start + 11)
  await pressDevice(page, 'phone', 'active')
  await segment(page, 'Video').click()
  await picture(page).waitFor()
  expect(await page.evaluate(() => (window as unknown as {gaps: string[]}).gaps)).toEqual([])

  await page.getByTestId('player-play-pause-button-paused').locator('visible=true').click()
  const end = await second(page)
  const entries = async () => (await backEnd.user('plus@example.com')).history.filter(({episodeID}: {episodeID: string}) => episodeID === VIDEO)
  await expect.poll(entries).toMatchObject([{percentageCompleted: expect.closeTo(end / 1.2, -0.5)}])
})

journey('rotating the phone opens the full screen only for a visible video', async ({page}) => {
  const rotate = async (turned: string) => {
    await setDevice(page, 'phone', {turned})
    await page.waitForTimeout(300)
  }
  const expectNoFullScreen = async () => {
    await rotate('landscape-left')
    expect(await fullScreenExit(page).count()).toBe(0)
    await rotate('portrait')
  }
  await openPlus(page, AUDIO_ONLY)
  await page.getByTestId('player-play-pause-button-paused').locator('visible=true').waitFor()
  await expectNoFullScreen()

  await openEpisode(page, VIDEO)
  await picture(page).waitFor()
  await page.getByTestId('player-show-overflow-button').click()
  await expectNoFullScreen()
  await page.getByTestId('download').locator('visible=true').click()
  await button(page, 'Download Video').click()
  await page.getByTestId('player-hide-button').click()
  await expectNoFullScreen()
  await page.getByTestId('miniplayer-title').locator('visible=true').click()

  await rotate('landscape-right')
  await fullScreenExit(page).waitFor()
  await rotate('portrait')
  await page.getByTestId('player-hide-button').waitFor()
  expect(await fullScreenExit(page).count()).toBe(0)
})

journey('the full screen closes when the next episode has no video', async ({page}) => {
  await openPlus(page, LAST_VIDEO)
  await picture(page).waitFor()
  await page.getByRole('button', {name: 'Full screen', exact: true}).click()
  await fullScreenExit(page).waitFor()
  await dragTo(page, 0.99, 4500) // longer than the controls stay visible on their own
  await page.getByTestId('player-artwork').locator('visible=true').waitFor()
  expect(await fullScreenExit(page).count()).toBe(0)
})

journey('with video only on Wi-Fi, the next episode plays as audio after the phone leaves the Wi-Fi in the background', async ({page, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page, 'plus@example.com')
  await button(page, 'App Settings').click()
  const wifiOnly = page.getByRole('switch', {name: 'Stream Video on WiFi Only'})
  await wifiOnly.click()
  await openEpisode(page, VIDEO)
  await picture(page).waitFor()
  await dragTo(page, 0.93)
  await pressDevice(page, 'phone', 'background')
  await setDevice(page, 'network', {connection: 'cellular'})
  const stream = async () => (await backEnd.requests()).find(({path}) => path.startsWith('/media/') && path.includes(LAST_VIDEO))?.path
  await expect.poll(stream, {timeout: 20_000}).toBe(`/media/plus/${LAST_VIDEO}.mp3`)

  await pressDevice(page, 'phone', 'active')
  await button(page, 'Close modal').click()
  await setDevice(page, 'network', {connection: 'none'})
  await segment(page, 'Video').click()
  await page.getByRole('dialog', {name: "You're Offline."}).getByRole('button', {name: 'Close', exact: true}).click()
  await setDevice(page, 'network', {connection: 'cellular'})
  await segment(page, 'Video').click()
  await button(page, 'Go To Settings').click()
  await wifiOnly.click()
})
