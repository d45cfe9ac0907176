// Compares how a show with 253 episodes and a short one open, and measures the scrolling of the long one.
import {median, row} from './report.mjs'

const [LONG, SHORT] = [/^Every Weekday/, /^Open Window/]
const VISITS = 7
const PAGES = 6
const STEP = 60

/** Returns the milliseconds from the tap on the show's card on Home to the first frame with its episodes. */
async function open(page, home, name) {
  await page.goto(home)
  const card = page.getByRole('button', {name}).locator('visible=true').first()
  await card.scrollIntoViewIfNeeded()
  await page.waitForTimeout(1000) // until Home has stopped scrolling and loading
  await page.evaluate(() => {
    let tapped
    document.addEventListener('pointerdown', () => (tapped = performance.now()), {capture: true, once: true})
    const onFrame = () => {
      if (tapped && document.querySelector('[data-testid="episode-title"]')?.checkVisibility()) window.opened = performance.now() - tapped
      else requestAnimationFrame(onFrame)
    }
    onFrame()
  })
  await card.click()
  return (await page.waitForFunction(() => window.opened)).jsonValue()
}

/** Runs in the page. Records dropped frames, the most mounted rows, and the largest blank part of the visible list. */
function recordScrolling() {
  const recorded = {frames: 0, dropped: 0, rows: 0, blank: 0}
  const content = document.querySelector('[data-testid^="episodes-flatlist-"]').firstElementChild
  let last = performance.now()
  const onFrame = now => {
    recorded.frames++
    recorded.dropped += Math.max(0, Math.round((now - last) / (1000 / 60)) - 1)
    last = now
    recorded.rows = Math.max(recorded.rows, content.querySelectorAll('[data-testid="episode-title"]').length)
    for (const spacer of content.querySelectorAll(':scope > :empty')) {
      const {top, bottom} = spacer.getBoundingClientRect()
      recorded.blank = Math.max(recorded.blank, Math.min(bottom, innerHeight) - Math.max(top, 0))
    }
    requestAnimationFrame(onFrame)
  }
  requestAnimationFrame(onFrame)
  window.recorded = recorded
}

export async function measure({browser, home, openDevice, openSignedIn}) {
  const {context, page} = await openDevice(browser)
  await openSignedIn(page)
  const times = {long: [], short: []}
  for (let visit = 0; visit < VISITS; visit++) {
    times.short.push(await open(page, home, SHORT))
    times.long.push(await open(page, home, LONG))
  }
  row('first rows of 253 episodes', 'ms', median(times.long), {beside: median(times.short), name: 'of 9 episodes', ratio: 1.2})
  const more = page.getByRole('button', {name: 'Load More'}).locator('visible=true')
  for (let count = 0; count < PAGES; count++) {
    await more.click()
    await page.waitForTimeout(500)
  }
  await page.evaluate(recordScrolling)
  await page.mouse.move(195, 400)
  const scrollTop = () => page.evaluate(() => document.querySelector('[data-testid^="episodes-flatlist-"]').scrollTop)
  while ((await scrollTop()) > 0) for (let step = 0; step < 20; step++) await page.mouse.wheel(0, -STEP)
  const {frames, dropped, rows, blank} = await page.evaluate(() => window.recorded)
  row('frames dropped while scrolling, of 100', '', (dropped / (frames + dropped)) * 100, {most: 2})
  row('rows mounted at most', '', rows, {most: 65})
  row('blank part of the visible list', 'points', blank, {most: 0})
  await context.close()
}
