import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {button, openSignedIn, signIn, tab, text} from './support/signIn'

type Recorded = {overlappingFrames: number; commands: Record<string, () => void>}

/** Counts the frames in which two videos play with sound, and records the media session's action handlers, which the lock screen calls. */
const recordPlayback = (page: Page) =>
  page.addInitScript(() => {
    const recorded = Object.assign(window, {overlappingFrames: 0, commands: {}}) as unknown as Recorded
    const setActionHandler = MediaSession.prototype.setActionHandler
    MediaSession.prototype.setActionHandler = function (action, handler) {
      if (handler) recorded.commands[action] = handler as () => void
      setActionHandler.call(this, action, handler)
    }
    const count = () => {
      const playing = [...document.querySelectorAll('video')].filter(({paused, muted, readyState}) => !paused && !muted && readyState > 2)
      if (playing.length > 1) recorded.overlappingFrames++
      requestAnimationFrame(count)
    }
    count()
  })

/** The state of the trailer. */
const trailer = (page: Page) =>
  page.evaluate(() => {
    const video = [...document.querySelectorAll('video')].find(({src}) => src.includes('/trailer/'))
    if (!video) return 'gone'
    if (video.paused) return 'paused'
    return video.muted ? 'plays without sound' : 'plays'
  })

const watch = (page: Page) => page.getByTestId('hero-carousel-0').getByRole('button', {name: /(Watch|Pause) Trailer/})
const autoplay = (backEnd: BackEnd) => backEnd.control('PUT', '/test/flags', {flags: [{id: 'autoplay-hero', enabled: true}]})

journey('a trailer and an episode never play at the same time, no matter which starts and from where', async ({page}) => {
  await recordPlayback(page)
  await openSignedIn(page)
  const episode = page.getByTestId(/^miniPlayer-/).first()
  await episode.waitFor()

  await watch(page).click()
  await expect.poll(() => trailer(page)).toBe('plays')
  await episode.click()
  await expect.poll(() => trailer(page)).toBe('gone')

  // Starting the trailer pauses the episode.
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata !== null)).toBe(true)
  await watch(page).click()
  await expect.poll(() => trailer(page)).toBe('plays')
  await page.evaluate(() => (window as unknown as Recorded).commands.play?.())
  await expect.poll(() => trailer(page)).toBe('gone')

  await page.waitForTimeout(800) // a second press within this time is ignored
  await watch(page).click()
  await expect.poll(() => trailer(page)).toBe('plays')
  await tab(page, 'Search').click()
  await expect.poll(() => trailer(page)).toBe('gone')
  await tab(page, 'Home').click()
  await watch(page).waitFor()
  expect(await trailer(page)).toBe('gone')
  expect(await page.evaluate(() => (window as unknown as Recorded).overlappingFrames)).toBeLessThan(4)
})

journey('a trailer plays automatically without sound, has controls, and stops when the user scrolls away', async ({page, backEnd}) => {
  await autoplay(backEnd)
  await openSignedIn(page)
  await page.getByTestId('trailer-countdown-loader').waitFor()
  await expect.poll(() => trailer(page), {timeout: 8000}).toBe('plays without sound')

  await page.mouse.click(195, 250)
  await page.getByTestId('trailer-unmute').click()
  await expect.poll(() => trailer(page)).toBe('plays')
  await page.getByTestId('trailer-pause').click()
  await expect.poll(() => trailer(page)).toBe('paused')
  await page.getByTestId('trailer-exit').click()
  await expect.poll(() => trailer(page)).toBe('gone')

  await watch(page).click()
  await expect.poll(() => trailer(page)).toBe('plays')
  await page.mouse.wheel(0, 900)
  await expect.poll(() => trailer(page)).toBe('gone')
  await page.mouse.wheel(0, -900)
  await expect.poll(() => trailer(page), {timeout: 8000}).toBe('plays without sound')

  // The keyboard reaches controls that only appear after a tap.
  await button(page, 'Unmute Trailer').press('Enter')
  await expect.poll(() => trailer(page)).toBe('plays')
  await button(page, 'Close Trailer').press('Enter')
  await expect.poll(() => trailer(page)).toBe('gone')
})

journey('a trailer stops an episode that is still loading, and shows its artwork until the video is ready', async ({page, backEnd}) => {
  await openSignedIn(page)
  await page.getByTestId('miniplayer-title').waitFor()
  await backEnd.fault({match: '/media/free', mode: 'delay', ms: 4000, times: 0})
  await backEnd.fault({match: '/media/trailer', mode: 'delay', ms: 2000})
  await page.getByTestId('hero-carousel-0-cta').click()
  const isLoaded = page.waitForResponse(/media\/free/)
  await page.getByTestId('player-hide-button').click()
  await page.getByTestId('player-screen').waitFor({state: 'hidden'})
  await watch(page).click()
  const artwork = page.getByTestId('hero-carousel-0').locator('img[src*="/art/"]')
  await page.getByTestId('hero-carousel-0').getByRole('button', {name: 'Play/Pause Trailer'}).waitFor()
  expect(await artwork.isVisible()).toBe(true)
  await artwork.waitFor({state: 'hidden'})
  await isLoaded
  await page.waitForTimeout(1000) // long enough for the episode to start
  expect(await trailer(page)).toBe('plays')
})

journey('a trailer that fails to load shows an error if the user started it, but not on autoplay', async ({page, backEnd}) => {
  await backEnd.fault({match: '/media/trailer', mode: 'status', status: 404, times: 0})
  await openSignedIn(page)
  await watch(page).click()
  await page.getByText('Trailer Not Available').waitFor()
  await page.getByRole('button', {name: 'OK'}).click()
  await expect.poll(() => trailer(page)).toBe('gone')

  await autoplay(backEnd)
  await page.getByTestId('trailer-countdown-loader').waitFor()
  await page.getByTestId('trailer-play-pause-button').first().waitFor()
  expect(await page.getByText('Trailer Not Available').count()).toBe(0)
})

/** The screen orientation that the application has locked. */
const lockedOrientation = (page: Page) => page.evaluate(() => (window as unknown as {devices: {phone: {state: {locked: string}}}}).devices.phone.state.locked)

async function openPromotedVideo(page: Page) {
  await page.getByTestId('hero-carousel-0').waitFor()
  await page.mouse.move(195, 200)
  for (const position of [1, 2, 3, 4]) {
    await page.mouse.wheel(370, 0)
    await page.getByTestId(`hero-dot-${position}-selected`).waitFor()
  }
  await page.getByTestId('hero-carousel-4-cta').click()
}

journey('a promoted video plays on its own screen, skips at once, and controls the lock screen until it is closed', async ({page, backEnd}) => {
  await recordPlayback(page)
  await openSignedIn(page)
  await page
    .getByTestId(/^miniPlayer-/)
    .first()
    .click()
  await backEnd.fault({match: '/media/video', mode: 'status', status: 404})
  await openPromotedVideo(page)
  await button(page, 'Plays Video').click()
  await text(page, 'How to Build a Ferry in a Bathtub').waitFor()
  await page
    .getByText(/^0:0[1-9]$/)
    .locator('visible=true')
    .waitFor()
  await button(page, 'Skip forward button').click()
  await button(page, 'Skip forward button').click()
  await page
    .getByText(/^1:0\d$/)
    .locator('visible=true')
    .waitFor()

  const command = (name: string) => page.evaluate(wanted => (window as unknown as Recorded).commands[wanted]?.(), name)
  await command('pause')
  await button(page, 'Plays Video').waitFor()
  await command('play')
  await button(page, 'Pauses Video').waitFor()
  await command('seekbackward')
  await page
    .getByText(/^0:[45]\d$/)
    .locator('visible=true')
    .waitFor()
  expect(await page.evaluate(() => (window as unknown as Recorded).overlappingFrames)).toBeLessThan(4)
  await button(page, 'Dismiss Video Player').click()
  await page.getByTestId('hero-carousel-4-cta').locator('visible=true').waitFor()
  await command('play')
  await page.getByTestId('miniPlayer-play-pause-button-paused').waitFor()
})

journey('a video paused in full screen stays paused, and a link from full screen returns the phone to portrait', async ({page}) => {
  const openFullScreen = async () => {
    await openPromotedVideo(page)
    await button(page, 'Pauses Video').waitFor()
    await button(page, 'Show or hide the fullscreen button').click()
    await button(page, 'Toggle fullscreen').click()
  }
  await page.goto(`${withDevices}&os=ios`)
  await signIn(page)
  await openFullScreen()
  await page.waitForFunction(() => document.fullscreenElement)
  await page.evaluate(() => (document.fullscreenElement as HTMLVideoElement).pause()) // like the system's controls
  await page.evaluate(() => document.exitFullscreen())
  await button(page, 'Plays Video').waitFor()

  await page.goto(`${withDevices}&os=android`)
  await openFullScreen()
  expect(await lockedOrientation(page)).toBe('landscape')
  await pressDevice(page, 'phone', 'back')
  await expect.poll(() => lockedOrientation(page)).toBe('portrait')
  await button(page, 'Show or hide the fullscreen button').click()
  await button(page, 'Toggle fullscreen').click()
  await expect.poll(() => lockedOrientation(page)).toBe('landscape')
  await setDevice(page, 'links', {address: 'brimola://player/1002040'})
  await pressDevice(page, 'links', 'system')
  await expect.poll(() => lockedOrientation(page)).toBe('portrait')
})
