import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {journey} from './support/journey'
import {button, field, openSignedIn, tab, text} from './support/signIn'

const box = (page: Page) => field(page, 'Search Input')
const visible = (page: Page, id: string) => page.getByTestId(id).locator('visible=true')
const titles = (page: Page) => visible(page, 'search-result-title').allTextContents()

async function openSearch(page: Page, address?: string) {
  await openSignedIn(page, address)
  await tab(page, 'Search').click()
}
async function search(page: Page, query: string) {
  await box(page).click()
  await box(page).fill(query)
  await page.keyboard.press('Enter')
}
const reported = async (backEnd: BackEnd, name: string) => (await backEnd.records({service: 'analytics', name})).map(({properties}) => properties)

journey('three letters are enough to find and play an episode, the results stay scrolled, and the episode is listed as recent', async ({page, backEnd}) => {
  await openSearch(page, 'plus@example.com')
  await box(page).pressSequentially('fer')
  await text(page, 'the long ferry').click()
  await text(page, 'Episodes').click()
  await visible(page, 'search-result-episode-title').first().waitFor()
  await page.mouse.move(195, 400)
  await page.mouse.wheel(0, 200)
  const list = visible(page, 'Episodes List')
  const scrollOffset = () => list.evaluate(element => element.scrollTop)
  await expect.poll(scrollOffset).toBe(200)

  await page.mouse.click(250, 400)
  await page.getByTestId('player-hide-button').click()
  const row = visible(page, 'episode-result').filter({has: page.getByTestId('playing')})
  const title = (await row.getByTestId('search-result-episode-title').textContent()) ?? ''
  expect(await scrollOffset()).toBe(200)
  const queryOf = async (name: string) => (await reported(backEnd, name))[0]?.query_id
  await expect.poll(() => queryOf('Search-Results-Selected')).toBeDefined()
  expect(await queryOf('Search-Results-Selected')).toBe(String(await queryOf('Search-Results')).split(',')[2])

  await box(page).click()
  await button(page, 'Clear text').click()
  await visible(page, 'Recent Results').getByText(title, {exact: true}).waitFor()
})

journey('the results of an older search never replace newer ones, and a cancelled search or another home page shows none', async ({page, backEnd}) => {
  await openSearch(page)
  // One request for the suggestions, one for the results.
  await backEnd.fault({match: '/search', mode: 'delay', ms: 1500, skip: 1})
  await search(page, 'otter')
  await search(page, 'kiln')
  await expect.poll(() => titles(page)).toContain('Kiln')
  await page.waitForTimeout(1600)
  expect(await titles(page)).toContain('Kiln')

  await backEnd.fault({match: '/search', mode: 'delay', ms: 600, times: 2})
  await search(page, 'otter')
  await button(page, 'Cancel').click()
  await page.waitForTimeout(1000)
  expect(await titles(page)).toEqual([])
  await button(page, 'Ears Only').waitFor()

  // Another home page closes the search, and the show that was opened from it.
  await search(page, 'otter')
  await visible(page, 'Shows List').getByText('Otter and Owl', {exact: true}).click()
  await page.getByTestId('show-go-back').waitFor()
  await tab(page, 'Home').click()
  await button(page, 'Kids Home').click()
  await tab(page, 'Search').click()
  await button(page, 'Ears Only').waitFor()
  expect(await box(page).inputValue()).toBe('')
})

journey('a recent show is removed from the list only if it no longer exists, not if it fails to load', async ({page, backEnd}) => {
  await openSearch(page)
  await search(page, 'kiln')
  await visible(page, 'Shows List').getByText('Kiln', {exact: true}).click()
  await page.getByTestId('show-go-back').click()
  const openRecent = async () => {
    await box(page).click()
    await box(page).fill('')
    await visible(page, 'Recent Results').getByText('Kiln').click()
  }
  await backEnd.fault({match: 'FetchSingleSeries', mode: 'error'})
  await openRecent()
  await page.getByTestId('show-go-back').click()

  await backEnd.control('POST', '/test/catalogue', {remove: {type: 'series', id: '1007'}})
  await openRecent()
  await page.getByRole('alertdialog', {name: 'Content Not Available'}).getByRole('button', {name: 'OK'}).click()
  await text(page, 'Recent').waitFor({state: 'detached'})
})

journey('failed collections and searches are retried by the user or when the network is back, and titles replace missing images', async ({page, backEnd}) => {
  await backEnd.fault({match: '/art/', mode: 'status', status: 404, times: 0})
  await backEnd.fault({match: 'ListDiscoveryScreens', mode: 'error'})
  await openSearch(page)
  await button(page, 'Try Again').click()
  await backEnd.fault({match: 'GetDiscoveryScreen', mode: 'error'})
  await text(page, 'This Month’s Best').click()
  await button(page, 'Try Again').waitFor()
  await page.context().setOffline(true)
  await page.waitForTimeout(500)
  await page.context().setOffline(false)
  await text(page, 'Top 40 Episodes').waitFor()
  expect(await page.getByTestId('collection-carousel-item-ranking').first().textContent()).toBe('1')
  await button(page, 'Go Back').click()
  await page.context().setOffline(true)
  await search(page, 'kiln')
  await button(page, 'Try Again').click()
  await page.context().setOffline(false)
  await expect.poll(() => titles(page)).toContain('Kiln')
  await expect.poll(async () => (await reported(backEnd, 'Item-Selected')).map(({collection_order: order}) => order)).toContain('2')
})

journey('the list of thousands of podcasts renders only a few at a time, sorts without delay and filters by language', async ({page, backEnd}) => {
  await backEnd.control('POST', '/test/catalogue', {moreShows: 2000})
  await openSignedIn(page)
  await text(page, 'New & Featured').waitFor() // before that there is nothing to scroll
  await page.mouse.move(195, 300)
  const entry = button(page, 'Open All Podcasts list')
  // Keep scrolling: rows that load late push the last one out of view again.
  for (let step = 0; step < 50; step++) {
    await page.mouse.wheel(0, 400)
    await page.waitForTimeout(50)
  }
  await entry.click()
  const grid = page.getByTestId('all-series-grid') // My Library has such tiles too
  const tiles = grid.getByTestId(/^series-tile-/)
  const first = grid.getByTestId('series-tile-0')
  await expect.poll(() => first.getAttribute('aria-label')).toMatch(/^Morning Ledger/)

  await button(page, 'Sort Options').click()
  await text(page, 'Show Title (Z-A)').click()
  await expect.poll(() => first.getAttribute('aria-label')).toMatch(/^Velmora/)
  await button(page, 'Back button').click()
  await page.mouse.move(195, 400)
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 4000)
      return Number((await tiles.last().getAttribute('data-testid'))?.split('-').at(-1))
    })
    .toBeGreaterThan(400)
  expect(await tiles.count()).toBeLessThan(80)
  expect(await grid.getByTestId('cannot-load').count()).toBe(0)

  // This order is cached, and the list starts at the top again.
  await button(page, 'Sort Options').click()
  await text(page, 'Trending').click()
  await button(page, 'Back button').click()
  await expect.poll(() => grid.evaluate(list => list.scrollTop)).toBe(0)

  await button(page, 'Language picker dropdown').click()
  await page.getByRole('checkbox', {name: 'English'}).click()
  await page.getByRole('checkbox', {name: 'Deutsch'}).click()
  await button(page, 'Apply').click()
  await expect.poll(() => first.getAttribute('aria-label')).toMatch(/^Kiesel/)
  expect(await page.getByTestId('selected-language').textContent()).toBe('Deutsch')
})
