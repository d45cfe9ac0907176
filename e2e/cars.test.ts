import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {carOf} from './support/car'
import {pressDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {mini, second} from './support/player'
import {logOut, signIn} from './support/signIn'

const LISTENER = 'plus@example.com'
const ASK_FOR_SIGN_IN = 'Please login on the Brimola App and head to the Home screen'

/** Opens the application on a phone that a car will find. */
async function getIn(page: Page, os: 'ios' | 'android') {
  await page.goto(`${withDevices}&os=${os}`)
  await signIn(page, LISTENER)
  await mini(page).waitFor()
}

const speed = (page: Page) => page.evaluate(() => document.querySelector('video')?.playbackRate)

journey('a drive with a head unit of 12 rows', async ({page, backEnd}) => {
  await getIn(page, 'ios')
  const car = carOf(page, 'carplay')
  await pressDevice(page, 'carplay', 'connect')
  await car.shows('Continue Listening')

  // Yesterday's episode goes on where it was.
  await pressDevice(page, 'player', 'play')
  await expect.poll(() => second(page)).toBeGreaterThan(18)

  // The oldest episode that was not heard yet: four presses.
  for (const row of ['My Shows', 'The Long Ferry', 'Season 2: The Winter Timetable', 'The Cellist']) await car.press(row)
  await mini(page).getByText('The Cellist').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-upnext')
  await car.press('A Crate of Lemons')
  await mini(page).getByText('A Crate of Lemons').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-playbackSpeed')
  await car.press('1.5x')
  await expect.poll(() => speed(page)).toBe(1.5)
  for (let back = 0; back < 4; back++) await pressDevice(page, 'carplay', 'previous')

  // What follows in a mix leads to its show, too.
  for (const row of ['Home', 'For a Slow Sunday', 'After the Rain', 'A Street, Recorded from the Middle']) await car.press(row)
  await mini(page).getByText('A Street, Recorded from the Middle').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-skipToNext')
  await mini(page).getByText('Snow on the Water').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-albumartist')
  await car.shows('Season 1: First Sailing')
  for (let back = 0; back < 4; back++) await pressDevice(page, 'carplay', 'previous')
  await car.press('My Shows')

  // A row that leads nowhere says so, and can be pressed again.
  await backEnd.fault({match: 'SearchEpisodes', mode: 'error', times: 20})
  await car.press('Every Weekday')
  await car.shows('Content not available')
  await backEnd.clearFaults()
  await car.press('Content not available')
  await car.shows('View More')
  await backEnd.fault({match: 'SearchEpisodes', mode: 'error', times: 1})
  await car.press('View More')
  await car.press('View More')
  await car.shows('View Previous')
  expect((await car.rows()).length, 'a title and 12 rows').toBeLessThanOrEqual(13)

  await loseNetwork(page)
  await car.shows('Content not available')
  await findNetwork(page)
  await car.press('Home')
  await car.press('Continue Listening')

  // The phone still shows what it did: no player has risen over it.
  await logOut(page)
  await expect.poll(() => car.rows()).toEqual([ASK_FOR_SIGN_IN])
  await signIn(page, 'new@example.com')
  await car.shows('Popular Right Now')
  expect(await car.rows()).not.toContain('Continue Listening')
})

journey('a drive with Android Auto', async ({page, backEnd}) => {
  await backEnd.control('PUT', '/test/flags', {flags: [{id: 'android_auto', enabled: true}]})
  await getIn(page, 'android')
  const car = carOf(page, 'auto')
  await pressDevice(page, 'auto', 'connect')
  await car.shows('Continue Listening')
  await expect
    .poll(car.rows, {message: 'the layout of Home, without what no car can show'})
    .toEqual([
      ...['Home', 'My Shows', 'Downloads'],
      ...['New & Featured', 'Continue Listening', 'Popular Right Now', 'New Episodes from My Shows', 'For a Slow Sunday'],
    ])

  // What cannot be had anew stays.
  const isRefused = async () => (await backEnd.requests()).filter(({status}) => status === 500).length
  for (const match of ['FetchCarplayDynamicEpisodes', '/rest/userScreen']) await backEnd.fault({match, mode: 'status', status: 500, times: 1})
  await car.press('Continue Listening')
  await expect.poll(isRefused).toBe(2)
  await page.waitForTimeout(300) // the application knows it, too
  await car.press('Home')
  await car.shows('Popular Right Now')

  // The one that waits in the player.
  await car.press('Continue Listening')
  await car.press('The Bakery, 2:40')
  await expect.poll(() => second(page)).toBeGreaterThan(18)
  const events = (name: string) => backEnd.records({service: 'analytics', name})
  await expect.poll(async () => (await events('Player-Play')).map(({properties}) => properties.player_type)).toEqual(['Android Auto'])
  expect(await events('Android-Auto-Loaded')).toHaveLength(1)
  for (const row of ['My Shows', 'The Long Ferry', 'Season 2: The Winter Timetable', 'The Cellist']) await car.press(row)
  await mini(page).getByText('The Cellist').waitFor()

  await car.press('My Shows')
  await car.press('Every Weekday')
  await car.shows('The First Cup')
  const count = (await car.rows()).length
  await pressDevice(page, 'auto', 'more')
  await expect.poll(async () => (await car.rows()).length).toBe(count + 100)

  await loseNetwork(page)
  await car.shows('Content not available')
  // The next drive begins where the last one ended, in a garage.
  await page.reload()
  await car.press('Downloads')
  await findNetwork(page)
  await car.press('My Shows')
  await car.shows('Every Weekday')
  await logOut(page)
  await car.shows('Sign in to Brimola on your phone')
})
