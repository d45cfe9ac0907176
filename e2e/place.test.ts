import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {journey} from './support/journey'
import {download, dragTo, EPISODE_IDS, mini, OPENING, pause, play, raisePlayer, SECOND, second, shownTitle, stop} from './support/player'
import {button, logOut, openSignedIn, signIn} from './support/signIn'

type Listeners = {listener(address: string): Promise<{history: {episodeID: string; percentageCompleted: number}[]}>}
/** Where the server has a listener in the opening episode, in percent. */
const onServer = async (backEnd: Listeners, address = 'free@example.com') =>
  (await backEnd.listener(address)).history.find(({episodeID}) => episodeID === EPISODE_IDS[OPENING])?.percentageCompleted
const about = (percentage: number) => expect.closeTo(percentage, -1)

const hide = (page: Page) => button(page, 'Hide player button').click()
/** From Home. */
async function openAgain(page: Page) {
  const row = page.getByRole('button', {name: new RegExp(`^${OPENING}`)})
  await row.first().click()
  await shownTitle(page).getByText(OPENING).waitFor()
  await pause(page).waitFor()
}
async function openNext(page: Page) {
  await button(page, `Play ${SECOND}`).click()
  await shownTitle(page).getByText(SECOND).waitFor()
  await pause(page).waitFor()
}

journey(
  'a phone that only has an episode loaded leaves its place alone, and plays its download from where another phone went on',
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
    const left = await stop(another)
    expect(left).toBeGreaterThan(81)
    await expect.poll(() => onServer(backEnd)).toEqual(about(left))

    await openNext(page)
    await hide(page)
    await openAgain(page)
    expect(await second(page)).toBeGreaterThan(31)
    expect(await onServer(backEnd)).toBeGreaterThan(78)
  },
)

journey('two listeners of one phone have an episode downloaded, and each has a place of their own in it', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await download(page)
  await hide(page)
  await logOut(page)

  await backEnd.changeListener('new@example.com', {history: [{episodeID: EPISODE_IDS[OPENING], percentageCompleted: 10}]})
  await signIn(page, 'new@example.com')
  await raisePlayer(page)
  await download(page)
  await play(page).click()
  await pause(page).waitFor()
  await dragTo(page, 0.87)
  const left = await stop(page)
  expect(left).toBeGreaterThan(86)
  await expect.poll(() => onServer(backEnd, 'new@example.com')).toEqual(about(left))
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

journey('a drag counts on a slow network too, and during a pause', async ({page, backEnd}) => {
  await openSignedIn(page)
  await raisePlayer(page)
  await play(page).click()
  await pause(page).waitFor()
  await backEnd.fault({match: 'SetListeningHistories', mode: 'delay', ms: 2500, times: 0})
  await dragTo(page, 0.2)
  await openNext(page)
  await hide(page)
  await openAgain(page)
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
