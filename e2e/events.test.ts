import {expect} from 'vitest'
import type {CollectedRecord} from './support/backEnd'
import {carOf} from './support/car'
import {pressDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, EPISODE_IDS, mini, OPENING, pause, play, SECOND, second, shownTitle, THIRD} from './support/player'
import {button, chooseEmail, field, logIn, logOut, tab, text} from './support/signIn'

/** An event is shown with the first of these properties that it has. */
const TELLING = ['shelves_available', 'object_label', 'feature', 'selection_type', 'search_result_type', 'screen_name']
const TELLING_OF_PLAYER = ['heartbeat_percentage', 'player_type']

const isEvent = ({service, kind, properties}: CollectedRecord) =>
  service === 'analytics' ? kind === 'event' : kind === 'impression' && properties.of === 'card'

function toText({service, name, properties, user}: CollectedRecord): string {
  const about = (name.startsWith('Player-') ? TELLING_OF_PLAYER : TELLING).map(property => properties[property]).find(Boolean)
  const event = service === 'marketing' ? `Promotion seen (${name})` : `${name}${about ? ` (${about})` : ''}`
  return user ? event : `no user: ${event}`
}

/** How many tenths of an episode are played depends on the speed of the machine. Only a row that expects one looks at them. */
const TENTH = 'Player-Heartbeat-Deciles'

/** Screens, player and car send independently of each other, so only events that begin with the same word have an order. */
function inOrder(events: string[]): string[] {
  const sender = (event: string) => event.replace('no user: ', '').split(/\W/, 1)[0] ?? ''
  return events.toSorted((one, other) => sender(one).localeCompare(sender(other)))
}

const FULL = 'full-screen player'
const started = (playerType: string) => `Player-Play (${playerType}), Player-Play-Ad-Supported`
const LOADED_AND_PLAYED = `Player-Onload (${FULL}), ${started(FULL)}, Player-Playing (${FULL}), Player-Pause (${FULL})`
const DRAGGED = `Player-ScrubStart (${FULL}), Player-ScrubEnd (${FULL}), Player-Fast-forward (${FULL})`

journey('everything that the user does is reported completely, once, and under the right user', async ({page, backEnd}) => {
  const card = (screen: string) => ({id: screen, type: 'Classic', title: 'A card', extras: {screen, row: '0', dismissible: 'true'}})
  await backEnd.control('PUT', '/test/cards', {cards: ['player', 'library'].map(card)})
  await backEnd.control('PUT', '/test/flags', {flags: [{id: 'android_auto', enabled: true}]})

  const playUntil = (end: number) => expect.poll(() => second(page), {interval: 20}).toBeGreaterThan(end)
  const pauseSoon = async (title: string) => {
    await shownTitle(page).getByText(title).waitFor()
    await pause(page).waitFor()
    await playUntil(0.3)
    await pause(page).click()
    await play(page).waitFor()
  }
  const hidePlayer = () => button(page, 'Hide player button').click()
  const playOrPause = () => button(page, 'Play/Pause').click()
  const mark = (words: string) => page.getByTestId('mark-as-played-unplayed').getByText(words).click()
  const row = page.getByTestId(`episode-card-${SECOND}`)
  const car = carOf(page, 'auto')

  const rows: [what: string, walk: () => Promise<unknown>, ...events: string[]][] = [
    [
      'events have a user from a successful sign-in on',
      () => logIn(page),
      'no user: Log-In-Started (SignInEmail), no user: Screen-Viewed (Password), no user: Log-In-Submitted (SignIn), no user: Item-Selected (Login)',
      'Log-In-Authentication-Success (SignIn), Home-Loading (Home), Screen-Viewed (Home), Home-Loaded (Home), Player-Onload (mini-player)',
    ],
    [
      'what was played on another phone is not reported again',
      async () => {
        await backEnd.changeUser('free@example.com', {history: [{episodeID: EPISODE_IDS[OPENING], percentageCompleted: 81}]})
        await page.waitForTimeout(2000) // right after the start the application does not ask again
        await backEnd.fault({match: 'ListeningHistoryByUserAndEpisodeMinimal', mode: 'delay', ms: 1500})
        await playOrPause()
        await playUntil(33.5)
        await playOrPause()
      },
      `${started('mini-player')}, Player-Playing (mini-player), ${TENTH} (80), Player-Pause (mini-player)`,
    ],
    ['a promotion in the player counts when the player is open', () => mini(page).click(), 'Screen-Viewed (Player), Promotion seen (player)'],
    [
      'an episode ends and the next one starts by itself',
      async () => {
        await button(page, 'Dismiss A card').click()
        await text(page, 'A card').waitFor({state: 'detached'})
        await dragTo(page, 0.95)
        await play(page).click()
        await pauseSoon(SECOND)
      },
      `${DRAGGED}, ${started(FULL)}, Screen-Viewed (Player), ${LOADED_AND_PLAYED}`,
    ],
    [
      'closing the player shows Home once, also after the episode of its large card was played',
      async () => {
        await button(page, `Play ${THIRD}`).click()
        await pauseSoon(THIRD)
        await dragTo(page, 0.5)
        await hidePlayer()
      },
      `Screen-Viewed (Player), ${LOADED_AND_PLAYED}, ${DRAGGED}, Screen-Viewed (Home), Home-Loaded (Home)`,
    ],
    [
      'a show is opened from a Home that was not scrolled',
      () => text(page, 'The Long Ferry').first().click(),
      'Home-Item-Selected (series), Home-Shelf-Depth (6), Screen-Viewed (Series), Show-Loaded (Show)',
    ],
    [
      'an episode that plays while the player still opens counts as the full-screen player’s',
      async () => {
        await row.getByRole('button', {name: /^Play/}).click()
        await pauseSoon(SECOND)
        await hidePlayer()
      },
      `Screen-Viewed (Player), ${LOADED_AND_PLAYED}`,
    ],
    [
      'an episode is marked as played while it plays',
      async () => {
        await row.getByTestId('episode-title').click()
        await button(page, /^Now Playing Play/).click()
        await button(page, /^Now Playing Pause/).waitFor()
        await mark('Mark as Played')
      },
      `Screen-Viewed (Episode Details), ${started('mini-player')}, Player-Pause (mini-player)`,
    ],
    [
      'it is played again and marked as unplayed, which is no drag',
      async () => {
        await button(page, 'Play').click()
        await pauseSoon(SECOND)
        await dragTo(page, 0.95)
        await hidePlayer()
        await page.waitForTimeout(750) // on Android a second seek within this time is ignored
        await mark('Mark as Unplayed')
      },
      `Item-Selected (Play), Screen-Viewed (Player), ${LOADED_AND_PLAYED}, ${DRAGGED}, Player-Rewind (mini-player)`,
    ],
    [
      'back from the episode to the show and to Home',
      async () => {
        await page.getByTestId('episode-go-back').click()
        await page.getByTestId('show-go-back').click()
      },
      'Screen-Viewed (Series), Screen-Viewed (Home), Home-Loaded (Home)',
    ],
    [
      'a show is searched for, opened and followed',
      async () => {
        await tab(page, 'Search').click()
        await field(page, 'Search Input').click()
        await field(page, 'Search Input').fill('kiln')
        await page.keyboard.press('Enter')
        await page.getByTestId('Shows List').locator('visible=true').getByText('Kiln', {exact: true}).click()
        await button(page, 'Add to favorites').click()
      },
      'Home-Shelf-Depth (6), Screen-Viewed (Search), Search-Query (Search), Search-Results (Search), Search-Results-Selected (series)',
      'Screen-Viewed (Series), Show-Loaded (Show), Favorite - Favorite (Show)',
    ],
    [
      'a cast receiver plays, and then the next episode',
      async () => {
        await mini(page).click()
        await button(page, 'Cast Audio').click()
        await page.getByRole('button', {name: 'Living Room', exact: true}).click()
        await button(page, 'Google Cast Active').waitFor()
        await play(page).click()
        await pause(page).waitFor()
        await dragTo(page, 0.95)
        await shownTitle(page).getByText(THIRD).waitFor()
        await pause(page).click()
        await play(page).waitFor()
        await pressDevice(page, 'cast', 'disconnect')
        await hidePlayer()
      },
      `Screen-Viewed (Player), Cast-Item-Selected (Session Starting), Player-Playing (chromecast), ${started('chromecast')}`,
      'Player-ScrubStart (chromecast), Player-ScrubEnd (chromecast), Screen-Viewed (Player), Player-Onload (chromecast)',
      `Player-Playing (chromecast), ${started('chromecast')}, Player-Pause (chromecast), Cast-Item-Selected (Session Ending)`,
    ],
    [
      'a car refreshes its list and plays the loaded episode, which is paused on the phone',
      async () => {
        await tab(page, 'Home').click()
        await pressDevice(page, 'auto', 'connect')
        await car.press('Continue Listening')
        await car.press(THIRD)
        await page.getByTestId('miniPlayer-play-pause-button-paused').click()
      },
      'Screen-Viewed (Home), Home-Loaded (Home), Android-Auto-Loading (Android Auto), Android-Auto-Loaded (Android Auto)',
      `${started('Android Auto')}, Player-Pause (mini-player)`,
    ],
    [
      'events have no user after a log-out',
      () => logOut(page),
      'Home-Shelf-Depth (6), Screen-Viewed (Settings), Item-Selected (Log out), Log-Out, no user: Screen-Viewed (Welcome)',
    ],
  ]

  let all: string[] = []
  let checked = 0
  const unchecked = async (withTenths: boolean) => {
    all = (await backEnd.records()).filter(isEvent).map(toText)
    return inOrder(all.slice(checked).filter(event => withTenths || !event.startsWith(TENTH)))
  }
  await page.goto(`${withDevices}&os=android`)
  await chooseEmail(page)
  await expect.poll(() => unchecked(false)).toContain('no user: Screen-Viewed (Email)')
  for (const [what, walk, ...lines] of rows) {
    checked = all.length
    await walk()
    const events = lines.flatMap(line => line.split(', '))
    const withTenths = events.some(event => event.startsWith(TENTH))
    // An event that comes too late or twice is found by the next row.
    await expect.poll(() => unchecked(withTenths), {message: what}).toEqual(inOrder(events))
  }
  checked = all.length
  await page.waitForTimeout(1500) // events are sent once a second
  expect(await unchecked(false), 'after the last row').toEqual([])
})
