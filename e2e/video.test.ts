import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, second} from './support/player'
import {button, signIn} from './support/signIn'

const FILMED = '1006004'
const LAST_FILMED = '1006005'
const HEARD = '1006001'

/** The picture, where it can be seen. */
const picture = (page: Page) => page.locator('video').locator('visible=true')
const segment = (page: Page, name: 'Audio' | 'Video') => page.getByRole('radio', {name, exact: true})
const onFullScreen = (page: Page) => page.getByRole('button', {name: 'Leave full screen'})

const openEpisode = (page: Page, id: string) => page.goto(`${withDevices}&link=${encodeURIComponent(`brimola:///player/${id}`)}`)
const openPlus = async (page: Page, id: string) => {
  await page.goto(withDevices)
  await signIn(page, 'plus@example.com')
  await openEpisode(page, id)
}

journey('a film goes on as sound, on a locked phone and as a film again: no gap, and one entry of progress', async ({page, backEnd}) => {
  await openPlus(page, FILMED)
  await picture(page).waitFor()
  await expect.poll(() => second(page), {message: 'it has taken up its place and plays'}).toBeGreaterThan(36.5)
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
  // Less would be listening in passing, which moves no place.
  await expect.poll(() => second(page), {timeout: 15_000}).toBeGreaterThan(start + 11)
  await pressDevice(page, 'phone', 'active')
  await segment(page, 'Video').click()
  await picture(page).waitFor()
  expect(await page.evaluate(() => (window as unknown as {gaps: string[]}).gaps)).toEqual([])

  await page.getByTestId('player-play-pause-button-paused').locator('visible=true').click()
  const end = await second(page)
  const entries = async () => (await backEnd.user('plus@example.com')).history.filter(({episodeID}: {episodeID: string}) => episodeID === FILMED)
  await expect.poll(entries).toMatchObject([{percentageCompleted: expect.closeTo(end / 1.2, -0.5)}])
})

journey('the phone turns a film in view, and nothing else', async ({page}) => {
  const turn = async (turned: string) => {
    await setDevice(page, 'phone', {turned})
    await page.waitForTimeout(300)
  }
  const turnsNothing = async () => {
    await turn('landscape-left')
    expect(await onFullScreen(page).count()).toBe(0)
    await turn('portrait')
  }
  await openPlus(page, HEARD)
  await page.getByTestId('player-play-pause-button-paused').locator('visible=true').waitFor()
  await turnsNothing()

  await openEpisode(page, FILMED)
  await picture(page).waitFor()
  await page.getByTestId('player-show-overflow-button').click()
  await turnsNothing()
  await page.getByRole('button', {name: 'Close Menu Button'}).click()
  await page.getByTestId('player-hide-button').click()
  await turnsNothing()
  await page.getByTestId('miniplayer-title').locator('visible=true').click()

  await turn('landscape-right')
  await onFullScreen(page).waitFor()
  await turn('portrait')
  await page.getByTestId('player-hide-button').waitFor()
  expect(await onFullScreen(page).count()).toBe(0)
})

journey('after the last film of the queue the full screen gives way to the sound that follows', async ({page}) => {
  await openPlus(page, LAST_FILMED)
  await picture(page).waitFor()
  await page.getByRole('button', {name: 'Full screen', exact: true}).click()
  await onFullScreen(page).waitFor()
  await dragTo(page, 0.99, 4500) // longer than the controls stay by themselves
  await page.getByTestId('player-artwork').locator('visible=true').waitFor()
  expect(await onFullScreen(page).count()).toBe(0)
})

journey('who keeps films for Wi-Fi and leaves it with the phone in the pocket hears the next one', async ({page, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page, 'plus@example.com')
  await button(page, 'App Settings').click()
  await page.getByRole('switch', {name: 'Stream Video on WiFi Only'}).click()
  await openEpisode(page, FILMED)
  await picture(page).waitFor()
  await dragTo(page, 0.93)
  await pressDevice(page, 'phone', 'background')
  await setDevice(page, 'network', {connection: 'cellular'})
  const stream = async () => (await backEnd.requests()).find(({path}) => path.startsWith('/media/') && path.includes(LAST_FILMED))?.path
  await expect.poll(stream, {timeout: 20_000}).toBe(`/media/plus/${LAST_FILMED}.mp3`)
})
