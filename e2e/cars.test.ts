/*
 * Drives the application through a simulated car screen, once as CarPlay on iOS and once as
 * Android Auto. The phone page and the car belong to the same browser page: presses go to the car
 * or the device panel, and the results are read from the car's rows, the phone's mini player and
 * the back end's records. Each journey is one long sequence in which a step starts from the screen
 * where the last one ended. Faults and network loss are switched on and off in between, so steps
 * can't be moved freely.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {carOf} from './support/car'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {mini, second} from './support/player'
import {button, logOut, signIn} from './support/signIn'

const USER = 'plus@example.com'
const SIGN_IN_REQUEST = 'Please login on the Brimola App and head to the Home screen'

/** Opens the application on a phone that a car can connect to. */
async function openOnPhone(page: Page, os: 'ios' | 'android') {
  await page.goto(`${withDevices}&os=${os}`)
  await signIn(page, USER)
  await mini(page).waitFor()
}

/**
 * Undefined while the page has no video element, which lets a poll simply try again.
 */
const speed = (page: Page) => page.evaluate(() => document.querySelector('video')?.playbackRate)

journey('on CarPlay the user plays and browses episodes, also without a network, on a head unit that shows 10 rows', async ({page, backEnd}) => {
  await openOnPhone(page, 'ios')
  const car = carOf(page, 'carplay')
  await setDevice(page, 'carplay', {items: '10'})
  await pressDevice(page, 'carplay', 'connect')
  await car.shows('Continue Listening')

  // Yesterday's episode resumes where the user left off.
  await pressDevice(page, 'player', 'play')
  // Playback from the beginning would start at 0, so a position above 18 this soon shows that the
  // saved position was used.
  await expect.poll(() => second(page)).toBeGreaterThan(18)

  // The oldest unplayed episode is four presses away.
  for (const row of ['My Shows', 'The Long Ferry', 'Season 2: The Winter Timetable', 'The Cellist']) await car.press(row)
  await mini(page).getByText('The Cellist').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-upnext')
  await car.press('A Crate of Lemons')
  await mini(page).getByText('A Crate of Lemons').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-playbackSpeed')
  await car.press('1.5x')
  await expect.poll(() => speed(page)).toBe(1.5)
  // Going back passes the player, the season's episodes, the show's seasons and the list of shows,
  // each recognised by one of its rows.
  for (const row of ['Now Playing', 'The Cellist', 'Season 1: First Sailing', 'Every Weekday']) {
    await pressDevice(page, 'carplay', 'previous')
    await car.shows(row)
  }

  // The next episode of a mix also links to its show.
  for (const row of ['Home', 'For a Slow Sunday', 'After the Rain', 'A Street, Recorded from the Middle']) await car.press(row)
  await mini(page).getByText('A Street, Recorded from the Middle').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-skipToNext')
  await mini(page).getByText('Snow on the Water').waitFor()
  await pressDevice(page, 'carplay', 'now-playing-albumartist')
  await car.shows('Season 1: First Sailing')
  // Four screens were opened since Home: the section, the mix, the player and the show.
  for (let back = 0; back < 4; back++) await pressDevice(page, 'carplay', 'previous')
  await car.press('My Shows')

  // A row that fails to load shows an error, and the next press retries.
  await backEnd.fault({match: 'SearchEpisodes', mode: 'error', times: 20})
  await car.press('Every Weekday')
  await car.shows('Content not available')
  // The fault has to be cleared before the error row is pressed, as that press sends the request
  // again.
  await backEnd.clearFaults()
  await car.press('Content not available')
  await car.shows('View More')
  // With a single fault the first press fails and the second loads the page, so the row must still
  // be there to press after the failure.
  await backEnd.fault({match: 'SearchEpisodes', mode: 'error', times: 1})
  await car.press('View More')
  await car.press('View More')
  await car.shows('View Previous')
  // A further page replaces the rows instead of adding to them, which keeps to the limit of 10 set
  // at the start; the title makes it 11.
  expect((await car.rows()).length, 'a title and 10 rows').toBeLessThanOrEqual(11)

  await loseNetwork(page)
  await car.shows('Content not available')
  await findNetwork(page)
  await car.press('Home')
  await car.press('Continue Listening')

  // The phone still shows Home: the player did not open over it.
  await logOut(page)
  // The comparison is with the complete list, so no row of the previous user may remain after the
  // log-out.
  await expect.poll(() => car.rows()).toEqual([SIGN_IN_REQUEST])
  await signIn(page, 'new@example.com')
  await car.shows('Popular Right Now')
  // The second account must not see the listening row that belonged to the first.
  expect(await car.rows()).not.toContain('Continue Listening')
})

journey('on Android Auto the user plays and browses episodes, also without a network', async ({page, backEnd}) => {
  await backEnd.control('PUT', '/test/flags', {flags: [{id: 'android_auto', enabled: true}]})
  await openOnPhone(page, 'android')
  // The permission is withdrawn and the page reloaded so that the application starts without it
  // and asks. The request is put off here and granted near the end of the journey.
  await setDevice(page, 'auto', {permitted: false})
  await page.reload()
  await button(page, 'Remind Me Later').click()
  const car = carOf(page, 'auto')
  // With times 0 the fault isn't used up by a request; it lasts until clearFaults.
  await backEnd.fault({match: 'GetUserFavoriteSeries', mode: 'error', times: 0})
  await pressDevice(page, 'auto', 'connect')
  await car.press('My Shows')
  await car.shows('Content not available')
  await backEnd.clearFaults()
  await car.press('Home')
  await car.shows('Continue Listening')
  // The car shows everything in one list here: first the three tabs, then the sections of Home.
  await expect
    .poll(car.rows, {message: 'the rows of Home that a car can show'})
    .toEqual([
      ...['Home', 'My Shows', 'Downloads'],
      ...['New & Featured', 'Continue Listening', 'Popular Right Now', 'New Episodes from My Shows', 'For a Slow Sunday'],
    ])

  // When a refresh fails, the current rows stay.
  const failedRequests = async () => (await backEnd.requests()).filter(({status}) => status === 500).length
  for (const match of ['FetchCarplayDynamicEpisodes', '/rest/userScreen']) await backEnd.fault({match, mode: 'status', status: 500, times: 1})
  await car.press('Continue Listening')
  // One failure was set for each of the two requests, so a count of 2 means that the whole refresh
  // has failed. Checking the rows any earlier could pass before the failures arrive.
  await expect.poll(failedRequests).toBe(2)
  await page.waitForTimeout(300) // until the application has handled the responses
  await car.press('Home')
  await car.shows('Popular Right Now')

  // The episode that is already loaded in the player.
  await car.press('Continue Listening')
  await car.press('The Bakery, 2:40')
  await expect.poll(() => second(page)).toBeGreaterThan(18)
  const events = (name: string) => backEnd.records({service: 'analytics', name})
  // The comparison with a list of one also rules out a second event for the same press.
  await expect.poll(async () => (await events('Player-Play')).map(({properties}) => properties.player_type)).toEqual(['Android Auto'])
  expect(await events('Android-Auto-Loaded')).toHaveLength(1)
  const skippedFrom = await second(page)
  await pressDevice(page, 'auto', 'previous')
  const playing = async () => [await mini(page).innerText(), await second(page)]
  // While an episode plays, this button goes back ten seconds and doesn't change the episode. A
  // precision of -1 allows a difference of less than 5 seconds: from 20, a position between 5 and
  // 15 passes, which leaves room for the playback that goes on meanwhile.
  await expect.poll(playing).toEqual(['The Bakery, 2:40', expect.closeTo(skippedFrom - 10, -1)])
  for (const row of ['My Shows', 'The Long Ferry', 'Season 2: The Winter Timetable', 'The Cellist']) await car.press(row)
  await mini(page).getByText('The Cellist').waitFor()

  await car.press('My Shows')
  await car.press('Every Weekday')
  await car.shows('The First Cup')
  const count = (await car.rows()).length
  await pressDevice(page, 'auto', 'more')
  // Loading more adds 100 rows below the existing ones, unlike on CarPlay, where a page replaces
  // the last.
  await expect.poll(async () => (await car.rows()).length).toBe(count + 100)

  await loseNetwork(page)
  await car.shows('Content not available')
  // The application restarts while the car is still offline.
  await page.reload()
  // The downloads have to open without a network, even right after a restart.
  await car.press('Downloads')
  await findNetwork(page)
  await car.press('My Shows')
  // The list loads once the network is back, with no further restart.
  await car.shows('Every Weekday')
  // Grants the permission that was put off at the start of the journey.
  await button(page, 'Android Settings').click()
  await page.getByRole('button', {name: 'Allow', exact: true}).click()
  await logOut(page)
  await car.shows('Sign in to Brimola on your phone')
})
