import type {Locator, Page} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {mini} from './support/player'
import {button, chooseEmail, field, logIn, signIn, tab, text} from './support/signIn'

/** The title of the visible show page. Pages below it stay mounted. */
const showTitle = (page: Page, words: string) => page.getByTestId('show-title').filter({hasText: words}).locator('visible=true')

const DESTINATIONS: [link: string, destination: (page: Page) => Locator][] = [
  ['/shows/the-long-ferry', page => showTitle(page, 'The Long Ferry')],
  ['/series/1006', page => showTitle(page, 'Open Window')],
  ['/season/1001-2', page => text(page, 'Season 2: The Winter Timetable')],
  ['/episodes/1001001', page => page.getByTestId('episode-page-view').filter({hasText: 'Boarding'}).locator('visible=true')],
  ['/stats', page => text(page, 'YOUR TOP SHOW')],
  ['/my-library/downloads', page => text(page, 'Wi-fi, schmi-fi.')],
  ['/search/episodes/ferry', page => page.getByTestId('episode-result').first().locator('visible=true')],
  ['/collection/3001', page => text(page, 'Top 40 Episodes')],
  ['/home/home-kids', page => text(page, 'For Small Ears')],
  ['/player/1002040', page => button(page, 'Hide player button')],
]

const receive = async (page: Page, address: string) => {
  await setDevice(page, 'links', {address})
  await pressDevice(page, 'links', 'system')
}
const startWith = (page: Page, path: string) => page.goto(`${withDevices}&link=${encodeURIComponent(path)}`)

journey('a link opens its screen in the running application', async ({page, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page)
  for (const [path, destination] of DESTINATIONS) {
    await receive(page, `brimola:/${path}`)
    await destination(page).waitFor()
    expect(await page.getByTestId('home-screen-home').count(), 'Home is mounted once').toBeLessThan(2)
  }

  // A link closes the dialog of the previous screen.
  await receive(page, 'brimola://season/1001-2')
  await text(page, 'Season 2: The Winter Timetable').click()
  await page.getByRole('dialog', {name: 'Seasons'}).waitFor()
  await receive(page, 'brimola://player/1002040')
  await button(page, 'Hide player button').click({timeout: 5000})

  // From a player that was opened over the settings, its show opens in the tabs.
  await receive(page, 'brimola://stats')
  await text(page, 'YOUR TOP SHOW').waitFor()
  await receive(page, 'brimola://player/1002040')
  await page.getByTestId('player-series-title').click()
  await showTitle(page, 'Morning Ledger').waitFor()
  expect(await page.getByTestId('home-screen-home').count(), 'Home is mounted once').toBe(1)
  // A later press on the title returns to the tab that was left.
  await tab(page, 'Playlists').click()
  await mini(page).click()
  await page.getByTestId('player-series-title').click()
  await page.getByRole('tab', {name: 'Playlists', selected: true}).waitFor()

  // While its show is open, a link selects the playlist or tab that it names, each time.
  const first = page.getByTestId('show-page').getByTestId('episode-title').locator('visible=true').first()
  for (const [path, episode] of [
    ['curatedmix/2001', 'Boarding'],
    ['curatedmix/2002', 'A Street, Recorded from the Middle'],
    ['extras', 'Introducing: The Long Ferry'],
  ] as const) {
    for (let visit = 0; visit < 2; visit++) {
      await receive(page, `brimola://series/1001/${path}`)
      await first.getByText(episode).waitFor()
      await tab(page, 'All Episodes').click()
      await first.getByText(episode).waitFor({state: 'detached'})
    }
  }
  await tab(page, 'Extras').click()
  await receive(page, 'brimola://season/1001-2')
  await text(page, 'Season 2: The Winter Timetable').waitFor()

  // When the linked tab is empty, the show is still tracked as viewed only once.
  await receive(page, 'brimola://shows/otter-and-owl/extras')
  await page.getByTestId('episode-title').filter({hasText: 'A Hat for the Moon'}).locator('visible=true').waitFor()

  await receive(page, 'brimola://?mode=home-kids')
  await text(page, 'For Small Ears').waitFor()
  const views = async () => (await backEnd.records({name: 'Screen-Viewed'})).map(({properties}) => properties.series_title ?? properties.screen_name)
  await expect.poll(async () => (await views()).at(-1)).toBe('Home')
  expect((await views()).filter(name => name === 'Otter and Owl')).toHaveLength(1)

  // A link from outside leaves kids mode, where the collection may be hidden.
  await receive(page, 'brimola://collection/3001')
  await text(page, 'Top 40 Episodes').waitFor()
  await tab(page, 'Home').click()
  await text(page, 'New & Featured').waitFor()
})

journey('a link starts the application on its screen, and the back key leads to the screen above it', async ({page, backEnd}) => {
  await startWith(page, '/create-account')
  await text(page, "Hi there! What's your name?").waitFor()
  await pressDevice(page, 'phone', 'back')
  await chooseEmail(page)
  await logIn(page)
  await text(page, 'New & Featured').waitFor()
  for (const [path, destination] of DESTINATIONS) {
    await startWith(page, path)
    await destination(page).waitFor()
  }
  // A linked episode plays even if Home loads slowly.
  await backEnd.fault({match: 'GetHomeScreenData', mode: 'delay', ms: 800})
  await startWith(page, '/player/1002040')
  await page.getByTestId('player-play-pause-button-paused').locator('visible=true').waitFor()

  await startWith(page, '/collection/3001')
  await text(page, 'Top 40 Episodes').waitFor()
  await pressDevice(page, 'phone', 'back')
  await text(page, 'Can’t Sleep').waitFor()
})

journey('a link that is opened while signed out opens its screen after the log-in', {timeout: 240_000}, async ({device}) => {
  for (const [path, destination] of DESTINATIONS) {
    const {page} = await device()
    await startWith(page, path)
    await chooseEmail(page)
    await logIn(page)
    await destination(page).waitFor()
    await page.close()
  }
})

journey('a new user who opens a shared link signs up and sees the shared show, but not again after a restart', async ({page, device, backEnd}) => {
  await page.goto(withDevices)
  await signIn(page)
  await receive(page, 'brimola://shows/otter-and-owl')
  await backEnd.fault({match: '/links', mode: 'delay', ms: 500, times: 3})
  const sheet = page.getByRole('dialog', {name: 'Share'})
  await button(page, 'Share').click()
  await button(page, 'Go Back').click()
  await page.waitForTimeout(1000) // long enough for it to open over Home
  expect(await sheet.count()).toBe(0)

  await receive(page, 'brimola://shows/otter-and-owl')
  await button(page, 'Share').dblclick() // the link is still being created
  const [address = ''] = /http\S+/.exec(await sheet.innerText()) ?? []
  await sheet.getByRole('button', {name: 'Copy link'}).click()

  const friend = (await device()).page
  await friend.goto(address)
  await friend.locator('img').waitFor()
  await friend.getByRole('link', {name: 'Open in Brimola'}).click()
  await chooseEmail(friend)
  await field(friend, 'Email Input').fill('friend@example.com')
  await button(friend, 'Continue').click()
  await field(friend, 'Name Input').fill('Mo')
  await button(friend, 'Next').click()
  await field(friend, 'Password Input').fill('Listen-1234')
  await button(friend, 'Create Account').click()
  await showTitle(friend, 'Otter and Owl').waitFor()

  await friend.reload()
  await text(friend, 'New & Featured').waitFor()
  expect(await showTitle(friend, 'Otter and Owl').count()).toBe(0)
})

journey('an invalid link shows a notice or does nothing, and the later of two links wins', async ({page}) => {
  await page.goto(withDevices)
  await signIn(page)
  const featured = text(page, 'New & Featured')
  const notice = text(page, 'Sorry, that content is not available.')
  for (const path of ['shows/withdrawn', 'series/first', `shows/${'long'.repeat(250)}`, 'shows/<img src=x onerror=alert(1)>']) {
    await receive(page, `brimola://${path}`)
    await notice.waitFor()
    await featured.waitFor()
    await button(page, 'Close').click()
    await notice.waitFor({state: 'detached'})
  }
  // Kids mode stays on, since these links name nothing to open.
  await receive(page, 'brimola://home/home-kids')
  await text(page, 'For Small Ears').waitFor()
  const incomplete = ['shows/', 'collection/', 'shows/%E0%A4%A', 'authorize?redirect_uri=https://elsewhere.example'].map(path => `brimola://${path}`)
  for (const address of [...incomplete, 'brimola:shows']) {
    await receive(page, address)
    await page.waitForTimeout(300)
    await text(page, 'For Small Ears').waitFor()
  }
  await receive(page, 'brimola://player/withdrawn')
  await page.getByRole('alertdialog', {name: 'Content Not Available'}).getByRole('button').click()

  await receive(page, 'brimola://home/home-kids')
  await receive(page, 'brimola://series/1006')
  await showTitle(page, 'Open Window').waitFor()
  await button(page, 'About the Series').click()
  await page.getByRole('dialog').waitFor()
  await receive(page, 'brimola://stats')
  await page.getByRole('dialog').waitFor({state: 'detached'})
  await text(page, 'YOUR TOP SHOW').waitFor()
})
