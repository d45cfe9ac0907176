import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {leaveOvernight, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {button, openSignedIn, signIn, tab, text} from './support/signIn'

/** Signs a listener in and opens a show from Home. */
async function openShow(page: Page, name: RegExp) {
  await openSignedIn(page)
  await button(page, name).first().click()
  await page.getByTestId('episode-title').first().waitFor()
}

type Watch = {titles: Set<string>; mostRows: number; doubled: string[]}

/** Looks at the list's rows in every frame. */
const watchRows = (page: Page) =>
  page.evaluate(() => {
    const watch: Watch = {titles: new Set(), mostRows: 0, doubled: []}
    Object.assign(window, {watch})
    const look = () => {
      const rows = [...document.querySelectorAll('[data-testid^="episodes-flatlist-"] [data-testid="episode-title"]')].map(row => row.textContent ?? '')
      watch.mostRows = Math.max(watch.mostRows, rows.length)
      watch.doubled.push(...rows.filter((row, index) => rows.indexOf(row) !== index))
      for (const row of rows) watch.titles.add(row)
      requestAnimationFrame(look)
    }
    look()
  })
const readWatch = (page: Page) =>
  page.evaluate(() => {
    const {titles, mostRows, doubled} = (window as unknown as {watch: Watch}).watch
    return {episodes: titles.size, mostRows, doubled}
  })

/** Scrolls on until "Load More" can be pressed. False: the list ends without it. */
async function scrollToLoadMore(page: Page): Promise<boolean> {
  const more = button(page, 'Load More')
  const spinner = page.getByTestId('show-page').getByTestId('loading-spinner')
  await page.mouse.move(195, 500)
  for (let still = 0, before = ''; still < 10; ) {
    await page.mouse.wheel(0, 1500)
    await page.waitForTimeout(30)
    const place = (await more.count()) ? await more.boundingBox() : null
    if (place && place.y > 150 && place.y < 650) return true
    const now = await page.evaluate(() =>
      [...document.querySelectorAll('[data-testid="show-page"], [data-testid^="episodes-flatlist-"]')]
        .map(list => `${list.scrollTop} ${list.scrollHeight}`)
        .join(),
    )
    still = now === before && !(await spinner.count()) ? still + 1 : 0
    before = now
  }
  return false
}

journey(
  'every page of a long show is there, each episode once, also from its other end, and one that failed can be asked for again',
  async ({page, backEnd}) => {
    await openShow(page, /^Every Weekday/)
    await watchRows(page)
    await backEnd.fault({match: 'GetEpisodesWithOffset', mode: 'error', skip: 2, message: 'Out of order'})
    while (await scrollToLoadMore(page)) await button(page, 'Load More').click()
    // Thirteen pages, and the one that had to be asked for twice.
    expect((await backEnd.requests()).filter(({operation}) => operation === 'GetEpisodesWithOffset')).toHaveLength(14)
    const watched = await readWatch(page)
    expect(watched).toMatchObject({episodes: 253, doubled: []})
    expect(watched.mostRows).toBeLessThanOrEqual(65)

    await page.getByTestId('sort-button').click()
    await text(page, 'Oldest to Newest').click()
    await button(page, 'Back button').click()
    await text(page, 'The Paperclip').waitFor()
    expect(await scrollToLoadMore(page)).toBe(true)
  },
)

journey('who sorts a show in a tunnel keeps the episodes that were there, in the new order, and gets the first ones after it', async ({page}) => {
  await openShow(page, /^Every Weekday/)
  const top = page.getByTestId('episode-title').first()
  const newest = await top.textContent()
  const choose = async (option: string) => {
    await page.getByTestId('sort-button').click()
    await page.getByRole('radio', {name: option}).click()
    await button(page, 'Back button').click()
  }
  await loseNetwork(page)
  await choose('Oldest to Newest')
  await expect.poll(() => top.textContent({timeout: 500})).not.toBe(newest)
  await choose('Downloaded')
  await text(page, 'The sort/filter option selected may hide episodes, try selecting another sort/filter option.').waitFor()
  await choose('All Episodes')
  await findNetwork(page)
  await text(page, 'The Paperclip').waitFor()
})

journey('of several quick presses on follow the last one wins, and a server that refuses gets its way', async ({page, backEnd}) => {
  await openShow(page, /^Every Weekday/)
  const follow = button(page, 'Add to favorites')
  const unfollow = button(page, 'Remove from favorites')
  const onServer = async () => {
    const {favorite, alert} = await backEnd.user('free@example.com')
    return [favorite, alert].map(records => records.find(({seriesID}: {seriesID: string}) => seriesID === '1009')?.status)
  }

  for (const match of ['UpdateFavorite', 'CreateFavorite', 'UpdateNewEpisodeAlert']) await backEnd.fault({match, mode: 'delay', ms: 600, times: 0})
  await follow.click()
  await unfollow.click()
  await follow.click()
  await unfollow.click()
  await follow.waitFor()
  await expect.poll(onServer, {timeout: 5000}).toEqual(['inactive', 'inactive'])
  await follow.click()
  await expect.poll(onServer, {timeout: 5000}).toEqual(['active', 'active'])
  await unfollow.waitFor()

  await backEnd.clearFaults()
  await backEnd.fault({match: 'UpdateFavorite', mode: 'error', times: 0, message: 'Out of order'})
  await unfollow.click()
  await unfollow.waitFor()
  expect((await onServer())[0]).toBe('active')
})

journey('the row of an episode says that it plays, and no other row is drawn again meanwhile', async ({page}) => {
  await openShow(page, /^Morning Ledger/)
  const row = page.getByTestId('episode-card-Sand Is Running Out')
  await row.getByRole('button', {name: /^Play/}).click()
  await page.getByTestId('player-hide-button').click()
  await row.getByText('Playing').waitFor()

  const changed = await page.evaluate(async () => {
    const cards = new Set<string | undefined>()
    const cardOf = (node: Node) => (node instanceof Element ? node : node.parentElement)?.closest<HTMLElement>('[data-testid^="episode-card-"]')
    const observer = new MutationObserver(mutations => {
      for (const {target, attributeName} of mutations) {
        // A picture that arrives late hides what stood in for it.
        const isArrival = attributeName === 'style' && (target as Element).nextElementSibling instanceof HTMLImageElement
        if (!isArrival) cards.add(cardOf(target)?.dataset.testid)
      }
    })
    observer.observe(document.querySelector('[data-testid^="episodes-flatlist-"]') as Element, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    })
    await new Promise(resolve => setTimeout(resolve, 3000))
    return [...cards]
  })
  expect(changed.filter(card => card !== 'episode-card-Sand Is Running Out')).toEqual([])

  await row.getByRole('button', {name: /^Pause/}).click()
  await row.getByText('Playing').waitFor({state: 'detached'})
})

journey('an episode that is marked as played in a tunnel is done on the page of its show, which then offers the next one', async ({page, backEnd}) => {
  await backEnd.changeUser('free@example.com', {history: [{episodeID: '1001013', percentageCompleted: 40}]})
  await openShow(page, /^The Long Ferry/)
  const featured = page.getByTestId('featured-episode')
  const offered = page.getByTestId('continue-listening-card-title')
  await offered.getByText('The Lounge Piano').waitFor()
  await featured.getByTestId('episode-title').click()
  await text(page, 'Mark as Played').waitFor()
  await loseNetwork(page)
  await button(page, 'Go Back').click()
  await featured.getByTestId('episode-title').click()
  await text(page, 'Mark as Played').click()
  await text(page, 'Mark as Unplayed').waitFor()
  await button(page, 'Go Back').click()
  await featured.getByText('Played', {exact: true}).waitFor()
  await findNetwork(page)
  await offered.getByText('Two Brothers, One Coat').waitFor()
})

journey('a playlist says what was heard of its episodes, whichever show they are from, and so do their pages', async ({page, backEnd}) => {
  const history = [
    {episodeID: '1003002', percentageCompleted: 100},
    {episodeID: '1001013', percentageCompleted: 94.8},
  ]
  await backEnd.changeUser('free@example.com', {history})
  await openShow(page, /^The Long Ferry/)
  await tab(page, 'Playlists').click()
  await page.getByTestId('episode-card-A Hat for the Moon').getByText('Played', {exact: true}).waitFor()
  const begun = page.getByTestId('episode-card-The Lounge Piano')
  await begun.getByText('0m left').waitFor()
  await begun.getByTestId('episode-title').click()
  await text(page, 'Mark as Played').waitFor()
})

journey('a short list stays in sight however far its show is scrolled', async ({page}) => {
  await openShow(page, /^The Long Ferry/)
  await tab(page, 'Extras').click()
  const trailer = page.getByTestId('extras-list').getByTestId('episode-title')
  await trailer.hover()
  await page.mouse.wheel(0, 3000)
  const left = () => page.getByTestId('show-page').evaluate(list => list.scrollHeight - list.clientHeight - list.scrollTop)
  await expect.poll(left).toBeLessThan(10)
  expect((await trailer.boundingBox())?.y).toBeGreaterThan((await tab(page, 'Extras').boundingBox())?.y ?? 0)
})

journey('whoever left a show open in the evening finds the morning’s episode there', async ({page, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page)
  await button(page, /^Morning Ledger/)
    .first()
    .click()
  const newest = page.getByTestId('episode-title').first()
  await newest.waitFor()
  await leaveOvernight(page, () => backEnd.control('POST', '/test/catalogue', {publish: {seriesID: '1002'}}))
  await newest.getByText('New: ').waitFor()
})

journey('a show that is gone says so and leads back', async ({page, backEnd}) => {
  await openSignedIn(page)
  const card = button(page, /^Second Wind/)
  await card.waitFor()
  await backEnd.control('POST', '/test/catalogue', {remove: {type: 'series', id: '1017'}})
  await card.click()
  await text(page, 'Sorry, that content is not available.').waitFor()
  await page.getByTestId('home-screen-home').locator('visible=true').waitFor()
})
