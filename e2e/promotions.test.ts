import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {journey} from './support/journey'
import {button, openSignedIn, text} from './support/signIn'

const page = (value: string) => `home-screen-${value}`
const names = async (backEnd: BackEnd, kind: string) => (await backEnd.records({service: 'marketing', kind})).map(({name}) => name)

const card = (id: string, extras: object) => ({
  id,
  type: 'Classic',
  url: 'http://localhost:4000/pages/subscription',
  openURLInWebView: true,
  image: null,
  title: id,
  cardDescription: 'A card',
  extras: {screen: 'home', row: '1', dismissible: 'true', ...extras},
})

journey('each home page has its own rows, and stays through promotions, links and a new start; children find no settings', async ({page: phone, backEnd}) => {
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  await backEnd.control('PUT', '/test/cards', {cards: [{...card('For children', {mode: 'kids'}), url: 'brimola://shows/otter-and-owl'}]})
  await openSignedIn(phone)
  await button(phone, 'App Settings').waitFor()
  // Velmora is for plus listeners, Dunmarch for another region.
  await expect.poll(() => phone.getByTestId(/^wordmark-logo-.*-button$/).count()).toBe(3)

  await button(phone, 'Kids Home').click()
  await phone.getByTestId(page('home-kids')).getByText('For Small Ears').waitFor()
  expect(await button(phone, 'App Settings').count()).toBe(0)
  // One of the three logos is a link.
  for (const [link, show] of [
    [text(phone, 'For children'), 'Otter and Owl'],
    [button(phone, 'Open Window Home'), 'Open Window'],
  ] as const) {
    await link.click()
    await phone.getByTestId('show-page').getByText(show).first().waitFor()
    await phone.getByTestId('show-go-back').click()
    await phone.getByTestId(page('home-kids')).waitFor()
  }
  await phone.reload()
  await phone.getByTestId(page('home-kids')).getByText('For Small Ears').waitFor()
  await button(phone, 'All Content Home').click()
  await phone.getByTestId(page('home')).getByText('New & Featured').waitFor()
})

/** Adds up how far things on the page have moved by themselves, as a share of the window. */
const watchShifts = (on: Page) =>
  on.addInitScript(() => {
    const told = Object.assign(window, {shifted: 0})
    const add = (entries: PerformanceEntryList) => {
      for (const entry of entries) told.shifted += (entry as PerformanceEntry & {value: number}).value
    }
    new PerformanceObserver(list => add(list.getEntries())).observe({type: 'layout-shift', buffered: true})
  })

journey('a promotion counts when it is seen and opened, and leaves when it is put away, also from the next start', async ({page: phone, backEnd}) => {
  const elsewhere = card('Elsewhere', {screen: 'library|player', row: '0|0'})
  await backEnd.control('PUT', '/test/cards', {cards: [card('First', {}), card('Second', {index: '1'}), card('For children', {mode: 'kids'}), elsewhere]})
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  await openSignedIn(phone)
  const first = text(phone, 'First')
  await first.scrollIntoViewIfNeeded()
  expect(await text(phone, 'For children').count()).toBe(0)

  const [opened] = await Promise.all([phone.context().waitForEvent('page'), first.click()])
  await opened.close()
  await expect.poll(() => names(backEnd, 'click')).toEqual(['First'])
  await expect.poll(async () => new Set(await names(backEnd, 'impression'))).toEqual(new Set(['First', 'Second']))

  await button(phone, 'Dismiss First').click()
  await first.waitFor({state: 'detached'})
  await text(phone, 'Second').waitFor()
  // The next start has it with its first rows, however late the marketing service answers.
  await watchShifts(phone)
  await backEnd.fault({match: '/marketing', mode: 'delay', ms: 2000, times: 0})
  const answer = phone.waitForResponse(/\/marketing/)
  await phone.reload()
  await text(phone, 'Second').waitFor()
  expect(await first.count()).toBe(0)
  await (await answer).finished()
  await phone.waitForTimeout(300)
  expect(await phone.evaluate(() => (window as unknown as {shifted: number}).shifted)).toBeLessThan(0.02)
  expect(await names(backEnd, 'impression')).not.toContain('Elsewhere')
})
