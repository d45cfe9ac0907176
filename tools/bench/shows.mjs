// The first rows of a show with 253 episodes beside those of a short one, and what scrolling through the long one costs.
import {median, row} from './report.mjs'

const [LONG, SHORT] = [/^Every Weekday/, /^Open Window/]
const VISITS = 7
const PAGES = 6
const STEP = 60

/** From the tap on the show's card on a fresh Home to the first picture with its episodes. */
async function open(page, home, name) {
  await page.goto(home)
  const card = page.getByRole('button', {name}).locator('visible=true').first()
  await card.scrollIntoViewIfNeeded()
  await page.waitForTimeout(1000) // Home has come to rest
  await page.evaluate(() => {
    let tapped
    document.addEventListener('pointerdown', () => (tapped = performance.now()), {capture: true, once: true})
    const look = () => {
      if (tapped && document.querySelector('[data-testid="episode-title"]')?.checkVisibility()) window.opened = performance.now() - tapped
      else requestAnimationFrame(look)
    }
    look()
  })
  await card.click()
  return (await page.waitForFunction(() => window.opened)).jsonValue()
}

/** Looks at each frame: how late it comes, how many rows are mounted, and how much of the list in view stays blank. */
function watch() {
  const seen = {frames: 0, dropped: 0, rows: 0, blank: 0}
  const content = document.querySelector('[data-testid^="episodes-flatlist-"]').firstElementChild
  let last = performance.now()
  const look = now => {
    seen.frames++
    seen.dropped += Math.max(0, Math.round((now - last) / (1000 / 60)) - 1)
    last = now
    seen.rows = Math.max(seen.rows, content.querySelectorAll('[data-testid="episode-title"]').length)
    for (const spacer of content.querySelectorAll(':scope > :empty')) {
      const {top, bottom} = spacer.getBoundingClientRect()
      seen.blank = Math.max(seen.blank, Math.min(bottom, innerHeight) - Math.max(top, 0))
    }
    requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
  window.seen = seen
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
  await page.evaluate(watch)
  await page.mouse.move(195, 400)
  const place = () => page.evaluate(() => document.querySelector('[data-testid^="episodes-flatlist-"]').scrollTop)
  while ((await place()) > 0) for (let step = 0; step < 20; step++) await page.mouse.wheel(0, -STEP)
  const {frames, dropped, rows, blank} = await page.evaluate(() => window.seen)
  row('frames dropped while scrolling, of 100', '', (dropped / (frames + dropped)) * 100, {most: 2})
  row('rows mounted at most', '', rows, {most: 65})
  row('blank part of the list in view', 'points', blank, {most: 0})
  await context.close()
}
