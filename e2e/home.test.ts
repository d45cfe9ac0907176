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

journey('Home has the server’s rows in their order, nothing where there is nothing, and follows the server on the next visit', async ({device, backEnd}) => {
  const {page} = await device({height: 2600}) // tall enough for all rows at once
  await openSignedIn(page)
  const rows = ['New & Featured', 'Continue Listening', 'Popular Right Now', 'New from Your Shows', 'For a Slow Sunday']
  await expect.poll(() => headings(page)).toEqual(rows)

  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'row', id: 'home-row-7', fields: {order: -1}}})
  await backEnd.fault({match: 'FavoritesWithNewEpisodes', mode: 'error', times: 0}) // that row keeps what it has
  await tab(page, 'Search').click()
  await tab(page, 'Home').click()
  await expect.poll(() => headings(page)).toEqual([...rows.slice(-1), ...rows.slice(0, -1)])
  // The large cards, three rows of the editors, of which this phone does not show one, and two of the listener's own.
  await expect.poll(() => reported(backEnd, 'Home-Shelf-Depth', 'shelves_available'), {timeout: 5000}).toEqual(['6'])
})

journey('however far a small phone has scrolled, each row counts and stays where it was turned', async ({device, backEnd}) => {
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

journey('whoever is quickly at the end sees the last row', async ({page}) => {
  await openSignedIn(page)
  await page.reload()
  await page.getByTestId('hero-carousel-0').hover()
  const scrollOn = async () => {
    await page.mouse.wheel(0, 700)
    return page.getByTestId('all-series-button').count()
  }
  await expect.poll(scrollOn, {interval: 50}).toBe(1)
})

journey('an episode that was marked as played is no new one, also while the server does not know yet', async ({device, backEnd}) => {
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

journey('whoever left Home open in the evening finds the morning’s episode there', async ({device, backEnd}) => {
  const {page} = await device({height: 2600})
  await page.goto(withDevices)
  await signIn(page)
  const newest = page.getByTestId('New Episode Title').first()
  await newest.waitFor()
  await leaveOvernight(page, () => backEnd.control('POST', '/test/catalogue', {publish: {seriesID: '1002'}}))
  await newest.getByText('New: ').waitFor()
})

journey('the large cards change their layout as soon as marketing says so, and have room for the largest text', async ({page, backEnd}) => {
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

journey('each large card comes to rest in the middle, is reported, and its button opens what it shows', async ({page, backEnd}) => {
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

journey('a Home that fails asks again by itself, then says so, and a failed pull takes nothing away', async ({device, backEnd}) => {
  const {page} = await device({height: 480}) // the button is further down than the top at which the rows begin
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
  // The other home pages, which depend on the region, are asked for again too.
  await button(page, 'Kids Home').waitFor()
})

journey('while an episode plays, the progress on its card moves and nothing else on Home', async ({page}) => {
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
    const touched: string[] = []
    Object.assign(window, {touched})
    const screen = document.querySelector('[data-testid=home-screen-home]') as Element
    const watch = (changes: MutationRecord[]) => {
      for (const {target, attributeName} of changes) {
        const element = target as Element
        // A picture that arrives late hides what stood in for it.
        const isArrival = attributeName === 'style' && element.nextElementSibling instanceof HTMLImageElement
        if (!isArrival && !element.closest('[data-testid=progress-bar-simple]')) touched.push(element.outerHTML.slice(0, 200))
      }
    }
    new MutationObserver(watch).observe(screen, {subtree: true, childList: true, attributes: true, characterData: true})
  })
  const started = await filled()
  await expect.poll(filled, {timeout: 15_000}).toBeGreaterThan(started + 2)
  expect(await page.evaluate(() => (window as unknown as {touched: string[]}).touched)).toEqual([])
})

journey('pictures that were refused, or that a tunnel has kept back, come by themselves', async ({page, backEnd}) => {
  await backEnd.fault({match: '/art/', mode: 'status', status: 503, times: 5})
  await openSignedIn(page)
  const large = page.getByTestId('hero-carousel-0').locator('img').first()
  await expect.poll(() => large.evaluate(({naturalWidth}: HTMLImageElement) => naturalWidth)).toBeGreaterThan(0)
  const missing = () => page.evaluate(() => [...document.images].filter(({complete, naturalWidth}) => complete && naturalWidth === 0).length)
  await expect.poll(missing).toBe(0)
  await loseNetwork(page)
  await page.mouse.move(200, 400)
  await page.mouse.wheel(0, 1500)
  await expect.poll(missing).toBeGreaterThan(0)
  await findNetwork(page)
  await expect.poll(missing).toBe(0)
})
