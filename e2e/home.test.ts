import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {leaveOvernight, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {button, openSignedIn, signIn, tab} from './support/signIn'

const row = (page: Page, heading: string) => page.getByTestId(`container-${heading}`)

async function pullDown(page: Page) {
  await page.mouse.move(195, 200)
  await page.mouse.down()
  await page.mouse.move(195, 240, {steps: 4})
  await page.mouse.move(195, 330, {steps: 4})
  await page.mouse.up()
}

const homeRequests = async (backEnd: BackEnd) => (await backEnd.requests()).filter(({operation}) => operation === 'GetHomeScreenData').length
const reported = async (backEnd: BackEnd, name: string, property: string) =>
  (await backEnd.records({service: 'analytics', name})).map(({properties}) => properties[property])
const headings = (page: Page) => page.getByTestId('home-screen-home').getByRole('heading').allTextContents()

journey('Home shows the server’s rows in order, hides empty ones, and reflects changes on the next visit', async ({device, backEnd}) => {
  const {page} = await device({height: 2600}) // tall enough for all rows at once
  await openSignedIn(page)
  const rows = ['New & Featured', 'Continue Listening', 'Popular Right Now', 'New from Your Shows', 'For a Slow Sunday']
  await expect.poll(() => headings(page)).toEqual(rows)

  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'row', id: 'home-row-7', fields: {order: -1}}})
  await backEnd.fault({match: 'FavoritesWithNewEpisodes', mode: 'error', times: 0}) // that row keeps its content
  await tab(page, 'Search').click()
  await tab(page, 'Home').click()
  await expect.poll(() => headings(page)).toEqual([...rows.slice(-1), ...rows.slice(0, -1)])
  // The hero cards, three editorial rows, one of them hidden on this phone, and the user's own two.
  await expect.poll(() => reported(backEnd, 'Home-Shelf-Depth', 'shelves_available'), {timeout: 5000}).toEqual(['6'])
})

journey('on a small phone all rows are reported, and each keeps its scroll offset while it is out of view', async ({device, backEnd}) => {
  const {page} = await device({width: 320, height: 568})
  await openSignedIn(page)
  await row(page, 'New & Featured').waitFor()
  await tab(page, 'Search').click()
  await expect.poll(() => reported(backEnd, 'Home-Shelf-Depth', 'shelves_available')).toEqual(['6'])
  await tab(page, 'Home').click()

  const last = row(page, 'For a Slow Sunday')
  const scrollUntil = async (isThere: boolean) => {
    await page.mouse.move(160, 200)
    await page.mouse.wheel(0, isThere ? 500 : -500)
    return (await last.count()) > 0
  }
  await expect.poll(() => scrollUntil(true), {interval: 100}).toBe(true)
  await last.scrollIntoViewIfNeeded()
  await last.hover()
  await page.mouse.wheel(500, 0)
  const offset = () => last.evaluate(element => Math.max(...[...element.querySelectorAll('*')].map(({scrollLeft}) => scrollLeft)))
  await expect.poll(offset).toBe(500)
  await expect.poll(() => scrollUntil(false), {interval: 100}).toBe(false)
  await expect.poll(() => scrollUntil(true), {interval: 100}).toBe(true)
  await expect.poll(offset).toBe(500)
})

journey('scrolling quickly to the end shows the last row', async ({page}) => {
  await openSignedIn(page)
  await page.reload()
  await page.getByTestId('hero-carousel-0').hover()
  const scrollOn = async () => {
    await page.mouse.wheel(0, 700)
    return page.getByTestId('all-series-button').count()
  }
  await expect.poll(scrollOn, {interval: 50}).toBe(1)
})

journey('an episode marked as played disappears from the new episodes, even if the server has not saved it yet', async ({device, backEnd}) => {
  const {page} = await device({height: 2600})
  await openSignedIn(page)
  const titles = page.getByTestId('New Episode Title')
  await titles.first().click()
  const [, ...others] = await titles.allTextContents()
  await backEnd.fault({match: 'SetListeningHistories', mode: 'error', times: 0})
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('overflow-episode-details-button').click()
  await button(page, 'Mark as Played').click()
  await button(page, 'Go Back').click()
  await expect.poll(() => titles.allTextContents()).toEqual(others)
})

journey('Home shows a new episode in the morning if it was left open overnight', async ({device, backEnd}) => {
  const {page} = await device({height: 2600})
  await page.goto(withDevices)
  await signIn(page)
  const newest = page.getByTestId('New Episode Title').first()
  await newest.waitFor()
  await leaveOvernight(page, () => backEnd.control('POST', '/test/catalogue', {publish: {seriesID: '1002'}}))
  await newest.getByText('New: ').waitFor()
})

journey('the hero cards change their layout as soon as the feature flag changes, and have room for the largest text', async ({page, backEnd}) => {
  await page.addInitScript(() => sessionStorage.setItem('device-phone', '{"font": 2}'))
  await page.goto(withDevices)
  await signIn(page)
  const cta = page.getByTestId('hero-carousel-0-cta')
  await cta.waitFor()
  await backEnd.control('PUT', '/test/flags', {flags: [{id: 'hero-update-v2', enabled: true}]})
  await cta.waitFor({state: 'detached'})

  await page.mouse.move(195, 200)
  for (const position of [1, 2, 3, 4]) {
    await page.mouse.wheel(350, 0)
    await page.getByTestId(`hero-dot-${position}-selected`).waitFor()
  }
  const card = await page.getByTestId('hero-carousel-4').boundingBox()
  const texts = await page.getByTestId('hero-carousel-4').getByRole('button', {name: 'Watch Now'}).locator('> *').all()
  const boxes = await Promise.all(texts.map(line => line.boundingBox()))
  if (!card || !boxes[0] || !boxes[1]) throw new Error('The card has no text')
  expect(boxes[0].y).toBeGreaterThanOrEqual(card.y + card.width) // below the artwork
  expect(boxes[1].y + boxes[1].height).toBeLessThanOrEqual(card.y + card.height)
})

journey('each hero card snaps to the centre and is reported, and its button opens its content', async ({page, backEnd}) => {
  await openSignedIn(page)
  const card = page.getByTestId('hero-carousel-1')
  await card.waitFor()
  await page.mouse.move(195, 300)
  await page.mouse.wheel(250, 0)
  const middle = async () => {
    const box = await card.boundingBox()
    return box ? box.x + box.width / 2 : 0
  }
  await expect.poll(middle).toBeCloseTo(195, -1)
  await page.getByTestId('hero-dot-1-selected').waitFor()
  await expect.poll(() => reported(backEnd, 'Home-Loaded', 'hero_show_name'), {timeout: 5000}).toEqual(['The Long Ferry', 'Kiln'])

  await page.getByTestId('hero-carousel-1-cta').click()
  await page.getByText('Kiln', {exact: true}).locator('visible=true').first().waitFor()
  await page.getByTestId('home-screen-home').locator('visible=true').waitFor({state: 'detached'})
})

journey('Home retries a failed request before it shows an error, and a failed pull-to-refresh keeps the rows', async ({device, backEnd}) => {
  const {page} = await device({height: 480}) // so low that the user has to scroll down to the button
  await backEnd.fault({match: 'GetHomeScreenData', mode: 'error', times: 2})
  await backEnd.fault({match: '/region/', mode: 'error', times: 2})
  await openSignedIn(page)
  await button(page, 'Try Again').click()
  await row(page, 'New & Featured').waitFor()
  expect(await homeRequests(backEnd)).toBe(3)

  await backEnd.fault({match: 'GetHomeScreenData', mode: 'error'})
  await pullDown(page)
  await expect.poll(() => homeRequests(backEnd)).toBe(4)
  await page.getByLabel('Refreshing').waitFor({state: 'detached'})
  await row(page, 'New & Featured').waitFor()
  // The request for the region, which determines the other home pages, is retried too.
  await button(page, 'Kids Home').waitFor()
})

journey('during playback only the progress bar of the episode’s card re-renders on Home', async ({page}) => {
  await openSignedIn(page)
  const card = page.getByTestId('continue-listening-card').first()
  const filled = () =>
    card
      .getByTestId('progress-bar-simple')
      .locator('div')
      .first()
      .evaluate(bar => Number.parseFloat((bar as HTMLElement).style.width))
  await card.scrollIntoViewIfNeeded()
  const before = await filled()
  await page
    .getByTestId(/^miniPlayer-/)
    .first()
    .click()
  await expect.poll(filled, {timeout: 15_000}).toBeGreaterThan(before)

  await page.evaluate(() => {
    const changed: string[] = []
    Object.assign(window, {changed})
    const screen = document.querySelector('[data-testid=home-screen-home]') as Element
    const record = (mutations: MutationRecord[]) => {
      for (const {target, attributeName} of mutations) {
        const element = target as Element
        // An image that has loaded hides its placeholder.
        const isImageLoad = attributeName === 'style' && element.nextElementSibling instanceof HTMLImageElement
        if (!isImageLoad && !element.closest('[data-testid=progress-bar-simple]')) changed.push(element.outerHTML.slice(0, 200))
      }
    }
    new MutationObserver(record).observe(screen, {subtree: true, childList: true, attributes: true, characterData: true})
  })
  const start = await filled()
  await expect.poll(filled, {timeout: 15_000}).toBeGreaterThan(start + 2)
  expect(await page.evaluate(() => (window as unknown as {changed: string[]}).changed)).toEqual([])
})

journey('images that the server refused, or that could not load offline, are retried automatically', async ({page, backEnd}) => {
  await backEnd.fault({match: '/art/', mode: 'status', status: 503, times: 5})
  await openSignedIn(page)
  const large = page.getByTestId('hero-carousel-0').locator('img').first()
  await expect.poll(() => large.evaluate(({naturalWidth}: HTMLImageElement) => naturalWidth)).toBeGreaterThan(0)
  const missing = () => page.evaluate(() => [...document.images].filter(({complete, naturalWidth}) => complete && naturalWidth === 0).length)
  await expect.poll(missing).toBe(0)
  // The name of a home page only replaces a missing logo.
  await expect.poll(() => page.getByTestId('wordmark-picker').innerText()).toBe('')
  await loseNetwork(page)
  await page.mouse.move(200, 400)
  await page.mouse.wheel(0, 1500)
  await expect.poll(missing).toBeGreaterThan(0)
  await findNetwork(page)
  await expect.poll(missing).toBe(0)
})
