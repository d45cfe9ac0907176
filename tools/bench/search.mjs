// Measures the application's own time for search suggestions and results, and how a list of thousands of podcasts opens compared to a short one.
import {median, row} from './report.mjs'

const QUERIES = ['ferry', 'otter', 'kiln', 'ledger', 'window', 'small', 'night', 'paper', 'ghost']
const VISITS = 7
const MORE_SHOWS = 2000

/** Runs in the page. Measures the time from the next press of this key until the elements are visible, without the duration of the request. */
function measureResponse({key, shown}) {
  window.added = undefined
  let pressed
  const onKeyDown = event => {
    if (event.key !== key) return
    removeEventListener('keydown', onKeyDown, true)
    pressed = performance.now()
    performance.clearResourceTimings()
  }
  addEventListener('keydown', onKeyDown, true)
  const poll = () => {
    const request = performance.getEntriesByType('resource').findLast(({name}) => name.includes('/search/'))
    const isVisible = [...document.querySelectorAll(shown)].some(element => element.checkVisibility())
    if (pressed && request && isVisible) window.added = performance.now() - pressed - request.duration
    else requestAnimationFrame(poll)
  }
  poll()
}

async function time(page, key, shown) {
  await page.evaluate(measureResponse, {key, shown})
  await page.keyboard.press(key)
  return (await page.waitForFunction(() => window.added)).jsonValue()
}

async function measureTyping(page) {
  const box = page.getByLabel('Search Input')
  await page.getByRole('tab', {name: 'Search'}).click()
  const [suggestions, results] = [[], []]
  for (const query of QUERIES) {
    await box.click()
    await box.fill(query.slice(0, 2))
    await page.waitForTimeout(500)
    suggestions.push(await time(page, query[2], '[data-testid="Autocomplete_Results"]'))
    await box.fill(query)
    await page.waitForTimeout(500)
    results.push(await time(page, 'Enter', '[data-testid="series-result"], [data-testid="episode-result"]'))
  }
  row('from a key to suggestions, without the request', 'ms', median(suggestions), {most: 50})
  row('from Enter to results, without the request', 'ms', median(results), {most: 50})
}

/** Returns the milliseconds from the tap on "All Podcasts" to the first frame with tiles. */
async function openAll(page, home) {
  await page.goto(home)
  const entry = page.getByTestId('all-series-button')
  await page.getByTestId('hero-carousel-0').hover()
  while (!(await entry.count())) {
    await page.mouse.wheel(0, 700)
    await page.waitForTimeout(50)
  }
  await entry.scrollIntoViewIfNeeded()
  await page.waitForTimeout(1000) // until Home has stopped scrolling and loading
  await page.evaluate(() => {
    let tapped
    addEventListener('pointerdown', () => (tapped = performance.now()), {capture: true, once: true})
    const poll = () => {
      if (tapped && document.querySelector('[data-testid="series-tile-0"]')) window.opened = performance.now() - tapped
      else requestAnimationFrame(poll)
    }
    poll()
  })
  await entry.click()
  return (await page.waitForFunction(() => window.opened)).jsonValue()
}

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  const {context, page} = await openDevice(browser)
  await openSignedIn(page)
  await measureTyping(page)

  const [few, many] = [[], []]
  for (let visit = 0; visit < VISITS; visit++) few.push(await openAll(page, home))
  await backEnd.control('POST', '/test/catalogue', {moreShows: MORE_SHOWS})
  for (let visit = 0; visit < VISITS; visit++) many.push(await openAll(page, home))
  row(`first tiles of ${MORE_SHOWS} podcasts`, 'ms', median(many), {beside: median(few), name: 'of a few', ratio: 1.2})

  await page.mouse.move(195, 400)
  let most = 0
  for (let step = 0; step < 100; step++) {
    await page.mouse.wheel(0, 300)
    most = Math.max(most, await page.getByTestId(/^series-tile-/).count())
  }
  row('tiles mounted at most', '', most, {most: 70})
  await backEnd.reset()
  await context.close()
}
