/*
 * Opens shows from Home and checks the lists of episodes on the show page: paging, sorting,
 * following, progress, playback and what changes after a night in the background. Some checks run
 * inside the page, where a frame loop or a mutation observer sees states that are too short for
 * polling from outside. The others act on the page and compare it with the back end, whose faults
 * delay or reject chosen operations. Locators are looked up anew at each use, so "the first title"
 * can mean another episode after the list has changed.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {leaveOvernight, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {button, openSignedIn, signIn, tab, text} from './support/signIn'

/** Signs in and opens a show from Home. */
async function openShow(page: Page, name: RegExp) {
  await openSignedIn(page)
  await button(page, name).first().click()
  await page.getByTestId('episode-title').first().waitFor()
}

/**
 * Kept on the page's window and filled frame by frame: distinct titles seen so far, the highest
 * number of rows present at once, and titles that stood in the list twice within one frame.
 */
type Watch = {titles: Set<string>; mostRows: number; duplicates: string[]}

/** Records the list's rows in every frame. */
const watchRows = (page: Page) =>
  page.evaluate(() => {
    const watch: Watch = {titles: new Set(), mostRows: 0, duplicates: []}
    Object.assign(window, {watch})
    const record = () => {
      const rows = [...document.querySelectorAll('[data-testid^="episodes-flatlist-"] [data-testid="episode-title"]')].map(row => row.textContent ?? '')
      watch.mostRows = Math.max(watch.mostRows, rows.length)
      // A row is a duplicate if its title occurs earlier in the same frame: for A, B, A the last
      // index is 2 but indexOf gives 0, so A is recorded. The same title in two different frames
      // is normal.
      watch.duplicates.push(...rows.filter((row, index) => rows.indexOf(row) !== index))
      for (const row of rows) watch.titles.add(row)
      // Schedules itself again without end, so a duplicate that exists for a single frame is still
      // caught.
      requestAnimationFrame(record)
    }
    record()
  })
const readWatch = (page: Page) =>
  page.evaluate(() => {
    // Returns the size of the set, since a plain number passes unchanged from the page to the
    // test.
    const {titles, mostRows, duplicates} = (window as unknown as {watch: Watch}).watch
    return {episodes: titles.size, mostRows, duplicates}
  })

/** Scrolls down until "Load More" can be pressed. Resolves to false if the list ends without it. */
async function scrollToLoadMore(page: Page): Promise<boolean> {
  const more = button(page, 'Load More')
  const spinner = page.getByTestId('show-page').getByTestId('loading-spinner')
  // Wheel events go to what lies under the pointer, so it has to be over the list first.
  await page.mouse.move(195, 500)
  // Gives up after ten rounds in a row without any change, which is at least 300 milliseconds of
  // standing still.
  for (let unchanged = 0, before = ''; unchanged < 10; ) {
    await page.mouse.wheel(0, 1500)
    await page.waitForTimeout(30)
    // Counting first avoids the wait for an element that may not exist yet.
    const box = (await more.count()) ? await more.boundingBox() : null
    // Being in the page is not enough: the top of the button must lie between 150 and 650, well
    // inside the window.
    if (box && box.y > 150 && box.y < 650) return true
    const now = await page.evaluate(() =>
      [...document.querySelectorAll('[data-testid="show-page"], [data-testid^="episodes-flatlist-"]')]
        .map(list => `${list.scrollTop} ${list.scrollHeight}`)
        .join(),
    )
    // Any movement or growth of a list resets the counter, and so does a visible spinner; a slow
    // page is thus not mistaken for the end.
    unchanged = now === before && !(await spinner.count()) ? unchanged + 1 : 0
    before = now
  }
  return false
}

journey('a long show loads page by page without duplicates, in both sort orders, and a failed page can be retried', async ({page, backEnd}) => {
  await openShow(page, /^Every Weekday/)
  await watchRows(page)
  // The first two pages arrive, and the request for the third fails.
  await backEnd.fault({match: 'GetEpisodesWithOffset', mode: 'error', skip: 2, message: 'Out of order'})
  // After the failure the same button is offered again, so the loop retries without treating that
  // page specially.
  while (await scrollToLoadMore(page)) await button(page, 'Load More').click()
  // Thirteen pages and one retry.
  expect((await backEnd.requests()).filter(({operation}) => operation === 'GetEpisodesWithOffset')).toHaveLength(14)
  const watched = await readWatch(page)
  expect(watched).toMatchObject({episodes: 253, duplicates: []})
  // Of 253 episodes at most 65 may have a row at the same time, so rows far from the view have to
  // be removed again.
  expect(watched.mostRows).toBeLessThanOrEqual(65)

  await page.getByTestId('sort-button').click()
  await text(page, 'Oldest to Newest').click()
  await button(page, 'Back button').click()
  await text(page, 'The Paperclip').waitFor()
  // The new order starts over with a part of the show, so there must be more to load again.
  expect(await scrollToLoadMore(page)).toBe(true)
})

journey('sorting a show offline sorts the loaded episodes, and the missing ones load once the network is back', async ({page}) => {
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
  // The title can be missing for a moment while the list is rebuilt. The short timeout ends such
  // an attempt early, and the poll tries again.
  await expect.poll(() => top.textContent({timeout: 500})).not.toBe(newest)
  // Nothing has been downloaded, so this choice leaves the list empty and the hint has to explain
  // why.
  await choose('Downloaded')
  await text(page, 'The sort/filter option selected may hide episodes, try selecting another sort/filter option.').waitFor()
  await choose('All Episodes')
  await findNetwork(page)
  await text(page, 'The Paperclip').waitFor()
})

journey('the last of several quick presses on follow wins, and a rejected one is rolled back', async ({page, backEnd}) => {
  await openShow(page, /^Every Weekday/)
  const follow = button(page, 'Add to favorites')
  const unfollow = button(page, 'Remove from favorites')
  // Gives the status of the favorite and of the alert for this show, in that order, or undefined
  // where there is no record yet.
  const onServer = async () => {
    const {favorite, alert} = await backEnd.user('free@example.com')
    return [favorite, alert].map(records => records.find(({seriesID}: {seriesID: string}) => seriesID === '1009')?.status)
  }

  // With 600 milliseconds per answer, the four presses below come while earlier requests are still
  // pending.
  for (const match of ['UpdateFavorite', 'CreateFavorite', 'UpdateNewEpisodeAlert']) await backEnd.fault({match, mode: 'delay', ms: 600, times: 0})
  await follow.click()
  await unfollow.click()
  await follow.click()
  // The fourth press is an unfollow, so both records must end as inactive, in whatever order the
  // answers arrive.
  await unfollow.click()
  await follow.waitFor()
  await expect.poll(onServer, {timeout: 5000}).toEqual(['inactive', 'inactive'])
  await follow.click()
  await expect.poll(onServer, {timeout: 5000}).toEqual(['active', 'active'])
  await unfollow.waitFor()

  // The delays also match UpdateFavorite, so they are removed before the error is set for it.
  await backEnd.clearFaults()
  await backEnd.fault({match: 'UpdateFavorite', mode: 'error', times: 0, message: 'Out of order'})
  await unfollow.click()
  await text(page, 'Something went wrong.').waitFor()
  // The button reads "Remove from favorites" again, which means that the page has gone back to the
  // state the server still holds.
  await unfollow.waitFor()
  expect((await onServer())[0]).toBe('active')
})

journey('the row of the current episode shows that it is playing, and no other row re-renders meanwhile', async ({page}) => {
  await openShow(page, /^Morning Ledger/)
  const row = page.getByTestId('episode-card-Sand Is Running Out')
  await row.getByRole('button', {name: /^Play/}).click()
  await page.getByTestId('player-hide-button').click()
  await row.getByText('Playing').waitFor()

  const changed = await page.evaluate(async () => {
    const cards = new Set<string | undefined>()
    // Text nodes have no closest(), so the search starts from their parent. A change outside a
    // card yields undefined, which is recorded too and fails the check below.
    const cardOf = (node: Node) => (node instanceof Element ? node : node.parentElement)?.closest<HTMLElement>('[data-testid^="episode-card-"]')
    const observer = new MutationObserver(mutations => {
      for (const {target, attributeName} of mutations) {
        // An image that has loaded hides its placeholder.
        const isImageLoad = attributeName === 'style' && (target as Element).nextElementSibling instanceof HTMLImageElement
        if (!isImageLoad) cards.add(cardOf(target)?.dataset.testid)
      }
    })
    // Watches rows, texts and attributes alike, since a re-rendered row may show in any of them.
    observer.observe(document.querySelector('[data-testid^="episodes-flatlist-"]') as Element, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    })
    // Three seconds of playback are enough for the progress to advance several times.
    await new Promise(resolve => setTimeout(resolve, 3000))
    return [...cards]
  })
  expect(changed.filter(card => card !== 'episode-card-Sand Is Running Out')).toEqual([])

  await row.getByRole('button', {name: /^Pause/}).click()
  await row.getByText('Playing').waitFor({state: 'detached'})
})

journey('an episode that is marked as played offline is shown as played on the show page, which then offers the next one', async ({page, backEnd}) => {
  await backEnd.changeUser('free@example.com', {history: [{episodeID: '1001013', percentageCompleted: 40}]})
  await openShow(page, /^The Long Ferry/)
  const featured = page.getByTestId('featured-episode')
  const offered = page.getByTestId('continue-listening-card-title')
  await offered.getByText('The Lounge Piano').waitFor()
  // The episode is opened once while online, so that its page is loaded before the network is
  // lost.
  await featured.getByTestId('episode-title').click()
  await text(page, 'Mark as Played').waitFor()
  await loseNetwork(page)
  await button(page, 'Go Back').click()
  await featured.getByTestId('episode-title').click()
  await text(page, 'Mark as Played').click()
  await text(page, 'Mark as Unplayed').waitFor()
  await button(page, 'Go Back').click()
  // An exact match, because the row's other texts could contain the word as well.
  await featured.getByText('Played', {exact: true}).waitFor()
  await findNetwork(page)
  // The next episode is expected only once the network is back; the mark itself had to show
  // without it.
  await offered.getByText('Two Brothers, One Coat').waitFor()
})

journey(
  'a playlist that arrives malformed can be retried, and shows the progress of all its episodes, whichever show they are from',
  async ({page, backEnd}) => {
    // The two episodes belong to different shows, and only the second is from the one opened
    // below. That one, at 94.8 percent, has to show as nearly finished but not yet played.
    const history = [
      {episodeID: '1003002', percentageCompleted: 100},
      {episodeID: '1001013', percentageCompleted: 94.8},
    ]
    await backEnd.changeUser('free@example.com', {history})
    await openShow(page, /^The Long Ferry/)
    // The answer has status 200 but a text where a list belongs, so the app can notice the failure
    // only from the data itself.
    const body = {data: {getCuratedMix: {id: '2001', curatedMixEpisodes: {items: 'none'}}}}
    await backEnd.fault({match: 'GetCuratedMix', mode: 'status', status: 200, body})
    await tab(page, 'Playlists').click()
    await button(page, 'Load More').click()
    await page.getByTestId('episode-card-A Hat for the Moon').getByText('Played', {exact: true}).waitFor()
    const started = page.getByTestId('episode-card-The Lounge Piano')
    // So little is left that the minutes come to 0, yet the episode's page still offers to mark it
    // as played.
    await started.getByText('0m left').waitFor()
    await started.getByTestId('episode-title').click()
    await text(page, 'Mark as Played').waitFor()
  },
)

journey('a short list stays visible however far the show page is scrolled', async ({page}) => {
  await openShow(page, /^The Long Ferry/)
  await page.getByTestId('show-page').getByTestId('expanded-b-badge').locator('img[src*=expanded]').waitFor()
  await page.getByTestId('picker-image').locator('img[src*="/season/1001-2/"]').waitFor()
  await tab(page, 'Extras').click()
  const trailer = page.getByTestId('extras-list').getByTestId('episode-title')
  await page.getByTestId('extras-list').getByTestId('trailer-badge').waitFor()
  // Puts the pointer over the list, because the wheel scrolls what lies beneath it.
  await trailer.hover()
  await page.mouse.wheel(0, 3000)
  // The distance still to be scrolled, 0 at the very end. The check allows less than 10 because
  // scroll positions can be fractions.
  const left = () => page.getByTestId('show-page').evaluate(list => list.scrollHeight - list.clientHeight - list.scrollTop)
  await expect.poll(left).toBeLessThan(10)
  // The trailer must lie below the tabs even at the end of the page. A trailer without a box gives
  // undefined, and the check fails.
  expect((await trailer.boundingBox())?.y).toBeGreaterThan((await tab(page, 'Extras').boundingBox())?.y ?? 0)
})

journey('a show page that was left open overnight displays a new episode, and that the show was unfollowed on another phone', async ({page, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page)
  // The delay keeps the page loading long enough to see the spinner and to check that no error is
  // shown meanwhile.
  await backEnd.fault({match: 'GetShowScreenDataByID', mode: 'delay', ms: 1000})
  await button(page, /^Morning Ledger/)
    .first()
    .click()
  await page.getByTestId('show-page').getByTestId('loading-spinner').waitFor()
  expect(await page.getByTestId('cannot-load').count()).toBe(0)
  const newest = page.getByTestId('episode-title').first()
  await newest.waitFor()
  // Establishes that the show was followed before the night, so the opposite button at the end is
  // a real change.
  await button(page, 'Remove from favorites').waitFor()
  // Both changes happen while the app is in the background, where the page cannot react to the
  // user's own actions.
  await leaveOvernight(page, async () => {
    await backEnd.control('POST', '/test/catalogue', {publish: {seriesID: '1002'}})
    await backEnd.changeUser('free@example.com', {follows: []})
  })
  // The same locator now finds the new episode, which has taken the first place in the list.
  await newest.getByText('New: ').waitFor()
  await button(page, 'Add to favorites').waitFor()
})

journey('opening a show that no longer exists shows a message and returns to Home', async ({page, backEnd}) => {
  await openSignedIn(page)
  const card = button(page, /^Second Wind/)
  // The card must be on Home before the show is removed, or there would be nothing left to press.
  await card.waitFor()
  await backEnd.control('POST', '/test/catalogue', {remove: {type: 'series', id: '1017'}})
  await card.click()
  await text(page, 'Sorry, that content is not available.').waitFor()
  await page.getByTestId('home-screen-home').locator('visible=true').waitFor()
})
