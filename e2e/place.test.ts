import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {carOf} from './support/car'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {download, dragTo, EPISODE_IDS, mini, OPENING, pause, play, raisePlayer, SECOND, second, shownTitle, stop} from './support/player'
import {button, logOut, openSignedIn, signIn, text} from './support/signIn'

type Users = {user(address: string): Promise<{history: {episodeID: string; percentageCompleted: number}[]}>}
/** The user's position in the opening episode, in percent, as stored on the server. */
const onServer = async (backEnd: Users, address = 'free@example.com') =>
  (await backEnd.user(address)).history.find(({episodeID}) => episodeID === EPISODE_IDS[OPENING])?.percentageCompleted
const about = (percentage: number) => expect.closeTo(percentage, -1)

const hide = (page: Page) => button(page, 'Hide player button').click()
/** Plays the opening episode from its row on Home. */
async function playOpening(page: Page) {
  const row = page.getByRole('button', {name: new RegExp(`^${OPENING}`)})
  await row.first().click()
  await shownTitle(page).getByText(OPENING).waitFor()
  await pause(page).waitFor()
}
async function playSecond(page: Page) {
  await button(page, `Play ${SECOND}`).click()
  await shownTitle(page).getByText(SECOND).waitFor()
  await pause(page).waitFor()
}

journey(
  'a phone that has only loaded an episode does not change its position, and plays the download from the position of another phone',
  async ({page, device, backEnd}) => {
    await openSignedIn(page)
    await raisePlayer(page)
    await download(page)

    const {page: another} = await device()
    await openSignedIn(another)
    await raisePlayer(another)
    await play(another).click()
    await pause(another).waitFor()
    await dragTo(another, 0.82)
    const pausedAt = await stop(another)
    expect(pausedAt).toBeGreaterThan(81)
    await expect.poll(() => onServer(backEnd)).toEqual(about(pausedAt))

    await playSecond(page)
    await hide(page)
    await playOpening(page)
    expect(await second(page)).toBeGreaterThan(31)
    expect(await onServer(backEnd)).toBeGreaterThan(78)
  },
)

journey('two users of one phone have downloaded the same episode, and each has their own position in it', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await download(page)
  await hide(page)
  await logOut(page)

  await backEnd.changeUser('new@example.com', {history: [{episodeID: EPISODE_IDS[OPENING], percentageCompleted: 10}]})
  await signIn(page, 'new@example.com')
  await raisePlayer(page)
  await download(page)
  await play(page).click()
  await pause(page).waitFor()
  await dragTo(page, 0.87)
  const pausedAt = await stop(page)
  expect(pausedAt).toBeGreaterThan(86)
  await expect.poll(() => onServer(backEnd, 'new@example.com')).toEqual(about(pausedAt))
  await hide(page)
  await logOut(page)

  await signIn(page)
  await raisePlayer(page)
  await play(page).click()
  await pause(page).waitFor()
  const own = await stop(page)
  expect(own).toBeLessThan(70)
  await expect.poll(() => onServer(backEnd)).toEqual(about(own))
})

journey('dragging the progress bar saves the position, also on a slow network and while paused', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await play(page).click()
  await pause(page).waitFor()
  await backEnd.fault({match: 'SetListeningHistories', mode: 'delay', ms: 2500, times: 0})
  await dragTo(page, 0.2)
  await playSecond(page)
  await hide(page)
  await playOpening(page)
  expect(await second(page)).toBeLessThan(14)

  await backEnd.clearFaults()
  await pause(page).click()
  await play(page).waitFor()
  await dragTo(page, 0.7)
  await expect.poll(() => onServer(backEnd)).toEqual(about(70))
  await page.reload()
  await mini(page).getByText(OPENING).waitFor()
  await expect.poll(() => second(page)).toBeGreaterThan(26)
})

journey(
  'every way to resume an episode continues at the newer position of another phone, and a second of playback does not change that position',
  async ({page, device, backEnd}) => {
    await page.goto(`${withDevices}&os=ios`)
    await signIn(page)
    await raisePlayer(page)
    await hide(page)
    await pressDevice(page, 'carplay', 'connect')
    const car = carOf(page, 'carplay')
    await car.shows('Continue Listening')
    const {page: another} = await device()
    await another.goto(withDevices)
    await signIn(another)
    await raisePlayer(another)

    const row = page.getByRole('button', {name: new RegExp(`^${OPENING}`)}).first()
    const waysToResume: [string, number, () => Promise<unknown>][] = [
      ['the lock screen', 0.2, () => pressDevice(page, 'player', 'play')],
      ['the mini player', 0.7, () => button(page, 'Play/Pause').click()],
      ['a row', 0.3, () => row.click()],
      ['the car', 0.8, async () => [await car.press('Continue Listening'), await car.press(OPENING)]],
    ]
    for (const [name, share, resume] of waysToResume) {
      await dragTo(another, share)
      await another.waitForTimeout(2000) // users don't switch phones faster than this
      await expect.poll(() => onServer(backEnd), {message: name}).toEqual(about(share * 100))
      await resume()
      await expect.poll(async () => Math.abs((await second(page)) - share * 40) < 4, {message: name}).toBe(true)
      await pressDevice(page, 'player', 'pause')
      expect(await onServer(backEnd), name).toEqual(about(share * 100))
    }

    // After an error near the end, playback continues at the same position.
    await dragTo(another, 0.96)
    await pressDevice(another, 'player', 'fail')
    await play(another).click()
    await expect.poll(() => second(another), {interval: 10}).toBeGreaterThan(38)
  },
)

journey(
  'on a device that was left behind, skips and playback continue from the newest position, by whichever control and however slow the server is',
  async ({page, backEnd}) => {
    const inCar = (command: string) => pressDevice(page, 'auto', command)
    await backEnd.control('PUT', '/test/flags', {flags: [{id: 'android_auto', enabled: true}]})
    await page.goto(withDevices)
    await signIn(page)
    await inCar('connect')
    await carOf(page, 'auto').shows('Home')
    const skipBack = page.getByTestId('player-skip-back-button').locator('visible=true')
    const playInBar = button(page, 'Play/Pause')
    const controls: [string, number, () => Promise<unknown>, number?][] = [
      ['play in the mini player', 0, () => playInBar.click()],
      ['back on the lock screen', -15, async () => [await pressDevice(page, 'player', 'skip-back'), await pressDevice(page, 'player', 'play')]],
      [
        'previous in the car, with the phone in the pocket',
        -15,
        async () => [await pressDevice(page, 'phone', 'background'), await inCar('previous'), await inCar('play')],
      ],
      ['back in the player', -15, async () => [await raisePlayer(page), await skipBack.click(), await play(page).click()], 4000],
    ]
    let leftAt = 30
    for (const [name, skipped, press, ms = 0] of controls) {
      leftAt++
      await page.waitForTimeout(2500) // users don't switch phones faster than this
      await backEnd.changeUser('free@example.com', {history: [{episodeID: EPISODE_IDS[OPENING], percentageCompleted: leftAt / 0.4}]})
      await backEnd.fault({match: 'ListeningHistoryByUserAndEpisodeMinimal', mode: 'delay', ms, times: 0})
      await press()
      await expect.poll(async () => Math.abs((await second(page)) - leftAt - skipped) < 3, {message: name, interval: 50}).toBe(true)
      await pressDevice(page, 'player', 'pause')
      await expect.poll(() => onServer(backEnd), {message: name}).toBeGreaterThan((leftAt + skipped) / 0.4 - 4)
      await pressDevice(page, 'phone', 'active')
    }
  },
)

journey('what was played on another phone shows in the car while this one is in the pocket, and on its screen after a minute away', async ({page, backEnd}) => {
  await page.goto(`${withDevices}&os=ios`)
  await signIn(page)
  await mini(page).getByText(OPENING).waitFor()
  await setDevice(page, 'links', {address: `brimola:///episodes/${EPISODE_IDS[SECOND]}`})
  await pressDevice(page, 'links', 'system')
  await text(page, 'Mark as Played').waitFor()

  await pressDevice(page, 'phone', 'background')
  const history = [
    {episodeID: EPISODE_IDS[OPENING], percentageCompleted: 80},
    {episodeID: EPISODE_IDS[SECOND], percentageCompleted: 100},
  ]
  await backEnd.changeUser('free@example.com', {history})
  await pressDevice(page, 'carplay', 'connect')
  await expect.poll(() => second(page)).toBeCloseTo(32, 0)
  await page.evaluate(() => {
    const now = Date.now
    Date.now = () => now() + 60_000
  })
  await pressDevice(page, 'phone', 'active')
  await text(page, 'Mark as Unplayed').waitFor()
})

journey('a drag during playback is saved at once, and playback on a network that hangs is saved once it works again', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await play(page).click()
  await pause(page).waitFor()
  await dragTo(page, 0.2)
  await expect.poll(() => onServer(backEnd), {timeout: 1500}).toEqual(about(20))

  await pause(page).click()
  await page.waitForTimeout(2500)
  for (const match of ['ListeningHistoryByUserAndEpisodeMinimal', 'ListeningHistoryByUser', 'SetListeningHistories'])
    await backEnd.fault({match, mode: 'hang', times: 0})
  await play(page).click()
  await expect.poll(() => second(page), {timeout: 20_000}).toBeGreaterThan(20)
  await playSecond(page)
  await backEnd.clearFaults()
  await expect.poll(() => onServer(backEnd), {timeout: 30_000}).toBeGreaterThan(45)
})
