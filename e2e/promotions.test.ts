import type {Locator, Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {button, openSignedIn, tab, text} from './support/signIn'

const homeTestID = (value: string) => `home-screen-${value}`
const names = async (backEnd: BackEnd, kind: string) => (await backEnd.records({service: 'marketing', kind})).map(({name}) => name)

const card = (id: string, extras: object) => ({
  id,
  type: 'Classic',
  url: 'http://localhost:4000/pages/subscription',
  openURLInWebView: true,
  image: null,
  title: id,
  cardDescription: 'Salt &amp; pepper',
  extras: {screen: 'home', row: '1', dismissible: 'true', ...extras},
})

journey('each home page has its own rows and stays selected after promotions, links and a restart, and kids mode has no settings', async ({page, backEnd}) => {
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  const promotion = card('For children', {mode: 'kids', screen: 'home|search', row: '1|0'})
  await backEnd.control('PUT', '/test/cards', {cards: [{...promotion, url: 'brimola://shows/otter-and-owl'}]})
  await openSignedIn(page)
  await button(page, 'App Settings').waitFor()
  // Velmora is for Plus users, Dunmarch for another region. One of the three logos is a link.
  const logos = page.getByTestId(/^wordmark-logo-.*-button$/)
  await expect.poll(() => logos.count()).toBe(3)

  await button(page, 'Kids Home').click()
  await page.getByTestId(homeTestID('home-kids')).getByText('For Small Ears').waitFor()
  expect(await button(page, 'App Settings').count()).toBe(0)
  // That link leads to a show for adults.
  expect(await logos.count()).toBe(2)
  const openAndReturn = async (link: Locator, show: string) => {
    await link.click()
    await page.getByTestId('show-page').getByText(show).first().waitFor()
    await page.getByTestId('show-go-back').click()
  }
  for (const name of ['Search', 'Home']) {
    await tab(page, name).click()
    await openAndReturn(text(page, 'For children'), 'Otter and Owl')
  }
  await page.getByTestId(homeTestID('home-kids')).waitFor()
  await page.goto(`${withDevices}&link=/my-library`)
  await tab(page, 'My Shows').waitFor()
  await tab(page, 'Home').click()
  await page.getByTestId(homeTestID('home-kids')).getByText('For Small Ears').waitFor()
  await button(page, 'All Content Home').click()
  await openAndReturn(button(page, 'Open Window Home'), 'Open Window')
  await page.getByTestId(homeTestID('home')).getByText('New & Featured').waitFor()
})

/** Sums up the layout shifts of the page in `window.shifted`. */
const watchShifts = (page: Page) =>
  page.addInitScript(() => {
    const total = Object.assign(window, {shifted: 0})
    const add = (entries: PerformanceEntryList) => {
      for (const entry of entries) total.shifted += (entry as PerformanceEntry & {value: number}).value
    }
    new PerformanceObserver(list => add(list.getEntries())).observe({type: 'layout-shift', buffered: true})
  })

journey('a promotion reports impressions and clicks, and a dismissed one stays away after a restart', async ({page, backEnd}) => {
  const elsewhere = card('Elsewhere', {screen: 'library|player', row: '0|0'})
  const cardDescription = 'Ten new shows arrive this week, and each of them has its first three episodes ready for the weekend.'
  const captioned = {...card('Second', {index: '1'}), type: 'Captioned', cardDescription}
  await backEnd.control('PUT', '/test/cards', {cards: [card('First', {}), captioned, card('For children', {mode: 'kids'}), elsewhere]})
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  await openSignedIn(page)
  const first = page.getByRole('link', {name: 'First, Salt & pepper'})
  await first.scrollIntoViewIfNeeded()
  expect(await text(page, 'For children').count()).toBe(0)

  const [opened] = await Promise.all([page.context().waitForEvent('page'), first.click()])
  await opened.close()
  await expect.poll(() => names(backEnd, 'click')).toEqual(['First'])
  await expect.poll(async () => new Set(await names(backEnd, 'impression'))).toEqual(new Set(['First', 'Second']))

  await button(page, 'Dismiss First').click()
  await first.waitFor({state: 'detached'})
  await text(page, 'Second').waitFor()
  const isCut = ({scrollWidth, clientWidth, scrollHeight, clientHeight}: HTMLElement) => scrollWidth > clientWidth || scrollHeight > clientHeight
  expect(await text(page, cardDescription).evaluate(isCut)).toBe(false)
  // After a restart the cached promotion appears with the first rows, however slow the marketing service is.
  await watchShifts(page)
  await backEnd.fault({match: '/marketing', mode: 'delay', ms: 2000, times: 0})
  const response = page.waitForResponse(/\/marketing/)
  await page.reload()
  await text(page, 'Second').waitFor()
  expect(await first.count()).toBe(0)
  await (await response).finished()
  await page.waitForTimeout(300)
  expect(await page.evaluate(() => (window as unknown as {shifted: number}).shifted)).toBeLessThan(0.02)
  expect(await names(backEnd, 'impression')).not.toContain('Elsewhere')
})
