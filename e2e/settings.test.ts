/*
 * Works through the settings screen and the pages reached from it: switches, ad choices, listening
 * stats, the cache and the deletion of an account. The helpers open the screen and read its
 * switches, while the journeys compare them with the server's record, a second phone or the
 * device's storage. Several journeys cut the network or inject faults partway, so a step often
 * relies on the state left by the one before, such as a toast that must vanish before the same
 * text is expected again.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {leaveOvernight, pressDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {button, openSignedIn, signIn, tab, text} from './support/signIn'

const PLUS = 'plus@example.com'

async function openSettings(page: Page) {
  await button(page, 'App Settings').click()
  await page.getByRole('heading', {name: 'Settings', exact: true}).waitFor()
}
const toggle = (page: Page, name: string) => page.getByRole('switch', {name, exact: true}).locator('visible=true')
/**
 * Reads all named switches in one go and repeats until the whole set matches, so a switch that
 * follows with a delay does not fail the check. Switches that are not named are not looked at.
 */
const expectSwitches = (page: Page, states: Record<string, boolean>) =>
  expect
    .poll(async () => Object.fromEntries(await Promise.all(Object.keys(states).map(async name => [name, await toggle(page, name).isChecked()]))))
    .toEqual(states)

/**
 * Restarts the app without a network. It then offers the downloads first, and Home has to be
 * chosen from there before the settings can be opened.
 */
async function startOffline(page: Page) {
  await loseNetwork(page)
  await page.reload()
  await button(page, 'Go to your downloads').click()
  await tab(page, 'Home').click()
}

journey('a switch changes at once, also offline, and settings that the server stores reach the user’s other phone', async ({device}) => {
  const [{page}, {page: other}] = [await device(), await device()]
  const localOnly = ['Stream Video on WiFi Only', 'Download Audio Only', 'Auto-Download New Episodes', 'Auto-Delete Played Episodes']
  // Builds the expected set from two values: states(false, true) means Continuous Play off and the
  // four switches of localOnly on.
  const states = (continuousPlay: boolean, local: boolean) => ({
    'Continuous Play': continuousPlay,
    ...Object.fromEntries(localOnly.map(name => [name, local])),
  })
  await openSignedIn(page, PLUS)
  await openSettings(page)
  await expectSwitches(page, states(true, false))
  await button(page, 'About Download Audio Only').click()
  await button(page, 'Hide the Audio Only Download info Page').click()
  // Each switch is pressed once, so the set turns from (true, false) into (false, true).
  for (const name of ['Continuous Play', ...localOnly]) await toggle(page, name).click()
  await expectSwitches(page, states(false, true))

  await other.goto(withDevices)
  await signIn(other, PLUS)
  await openSettings(other)
  // Continuous Play has come over from the server as off, while the other four are still off here
  // although they are on at the first phone.
  await expectSwitches(other, states(false, false))

  // Also without a restart: after a night in the background, and when the settings are opened again.
  const choose = () => toggle(page, 'Continuous Play').click()
  // The press happens during the other phone's night in the background, so the new value can only
  // show up after its return.
  await leaveOvernight(other, choose)
  await expectSwitches(other, states(true, false))
  await button(other, 'Close').click()
  await choose()
  await openSettings(other)
  await expectSwitches(other, states(false, false))

  await startOffline(page)
  await openSettings(page)
  // Continuous Play was pressed three times on this phone, from on to off, on and off again.
  // Without a network, all five values must come from the device.
  await expectSwitches(page, states(false, true))
})

journey('a user who declines interest-based ads offline sees it saved, and the server learns of it once online', async ({page, backEnd}) => {
  const isDeclined = async () => (await backEnd.user(PLUS)).setting[0].adOptOut
  await openSignedIn(page, PLUS)
  await startOffline(page)
  await openSettings(page)
  await text(page, 'Your Ads Privacy Choices').click()
  await page.getByRole('radio', {name: /^Do not include/}).click()
  await button(page, 'Submit').click()
  await text(page, 'Your ad preferences have been updated.').waitFor()
  // Chosen but not submitted: the message goes away, and the server must later still receive the
  // submitted refusal.
  await page.getByRole('radio', {name: /^Include/}).click()
  await text(page, 'Your ad preferences have been updated.').waitFor({state: 'detached'})
  // The server has not heard of the choice yet, so the message above rests on what the device has
  // saved.
  expect(await isDeclined()).toBe(false)

  await findNetwork(page)
  // Allows up to 40 seconds, because the saved choice need not be sent the moment the network
  // returns.
  await expect.poll(isDeclined, {timeout: 40_000}).toBe(true)
})

const openStats = async (page: Page) => {
  await openSettings(page)
  await button(page, 'Listening Stats').click()
}
const sticker = (page: Page) => page.getByRole('img', {name: 'Share'})
/** The shows whose artwork is on the new stats page, from top to bottom. */
const shownSeries = (page: Page) =>
  page
    .locator('xpath=//*[text()="WELCOME TO"]/following::img')
    .evaluateAll(images => (images as HTMLImageElement[]).flatMap(({src}) => /\/art\/series\/(\d+)/.exec(src)?.[1] ?? []))
const STICKERS = '/brimola/image/upload/w_1080'

journey.for([[false], [true]])(
  'the user shares their listening stats as a picture, and can retry after a failure (new stats page: %s)',
  async ([isNewPage], {page, backEnd}) => {
    // Set before the app starts, so that the first configuration it loads already decides which
    // stats page opens.
    await backEnd.control('PATCH', '/test/config', {use_new_listening_stats_screen: isNewPage})
    await page.goto(withDevices)
    await signIn(page, PLUS)
    // The two pages load their numbers through different requests. The fault stays until it is
    // cleared, so repeated attempts by the app fail as well and the message has to appear.
    await backEnd.fault({match: isNewPage ? '/rest/getEOYStats' : 'GetListenerStats', mode: 'drop', times: 0})
    await openStats(page)
    await text(page, "We're unable to load your listening stats right now.").waitFor()
    await backEnd.clearFaults()
    await button(page, 'Try Again').click()

    if (isNewPage) {
      // The page is about the year before the current one: in 2025 it says "YOUR 2024".
      await text(page, `YOUR ${new Date().getFullYear() - 1}`).waitFor()
      // Two highlights, then the second to the fourth show, then the first.
      await expect.poll(() => shownSeries(page)).toEqual(['1007', '1001', '1001', '1024', '1019', '1007'])
    }
    const share = button(page, 'Share My Stats')
    await backEnd.fault({match: STICKERS, mode: 'status', status: 500})
    await share.click()
    const failure = text(page, 'Unable to share. Please try again.')
    await failure.waitFor()

    // The share sheet does not open after the user has left the page.
    await backEnd.fault({match: STICKERS, mode: 'delay', ms: 2000})
    await share.click()
    // The spinner shows that the picture is being fetched; leaving earlier would not test a
    // response that arrives late.
    await page.getByTestId('loading-spinner').waitFor()
    await pressDevice(page, 'phone', 'back')
    await page.getByRole('heading', {name: 'Settings', exact: true}).waitFor()
    // Longer than the delay of 2000 milliseconds, so the picture has arrived by the time the sheet
    // is looked for.
    await page.waitForTimeout(2500)
    expect(await sticker(page).count()).toBe(0)
    await button(page, 'Listening Stats').click()

    // Each of the two faults was used up by one press, so this one gets its picture.
    await share.click()
    const size = await sticker(page).evaluate(async picture => {
      // The natural size is 0 until the picture has loaded, and decode() waits for that.
      await (picture as HTMLImageElement).decode()
      return [(picture as HTMLImageElement).naturalWidth, (picture as HTMLImageElement).naturalHeight]
    })
    expect(size).toEqual([1080, 1920])
    const requested = (await backEnd.requests()).findLast(({path}) => path.includes('w_1080'))?.path
    // The number 1,234 is encoded twice on its way into the path: the comma becomes %2C, and its
    // percent sign then becomes %25, which gives %252C.
    expect(requested).toContain('1%252C234')
    await page.getByRole('button', {name: 'Done'}).click()

    // The next failure shows the same text, so the old toast must be gone or it would be mistaken
    // for the new one.
    await failure.waitFor({state: 'detached'}) // the first toast
    await page.evaluate(() => {
      // Now the picture arrives but the sheet cannot open, and the user must get the same message
      // as for a failed download.
      HTMLDialogElement.prototype.showModal = () => {
        throw new Error('The share sheet does not open')
      }
    })
    await share.click()
    await failure.waitFor()
  },
)

journey('clearing the cache frees the space shown beside the button', async ({page, backEnd}) => {
  // 18 characters times 50,000 make 900,000 for one description. Three episodes come to 2.7
  // million, which the button shows as 3 megabytes.
  const fields = {description: 'A very long text. '.repeat(50_000)}
  for (const id of ['1007001', '1007002', '1007003']) await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id, fields}})
  await openSignedIn(page, PLUS)
  // Opening the show loads its episodes and so fills the cache.
  await text(page, 'Kiln').first().click()
  await page.getByTestId('episode-title').first().waitFor()
  await page.getByTestId('show-go-back').click()
  await openSettings(page)
  const clear = button(page, /^Clear Cache/)
  await expect.poll(() => clear.getAttribute('aria-label')).toBe('Clear Cache (3 megabytes)')
  await text(page, 'Clear Cache').click()
  await page.getByRole('alertdialog').getByRole('button', {name: 'Confirm'}).click()
  await button(page, 'Close').click()
  await openSettings(page)
  await page.waitForTimeout(1000) // until the size has been measured again
  await expect.poll(() => clear.getAttribute('aria-label')).toBe('Clear Cache (0 megabytes)')
})

journey('deleting an account removes its data from the device at once, and a failed deletion changes nothing', async ({page, backEnd}) => {
  await openSignedIn(page, PLUS)
  await openSettings(page)
  await button(page, /^My Account/).click()
  // Switching it on without linking an account must not last: after going back it is off, and no
  // popup has opened.
  await toggle(page, 'Google').click()
  await button(page, 'Go Back').click()
  await expectSwitches(page, {Google: false})
  expect(page.context().pages()).toHaveLength(1)
  await toggle(page, 'Google').click()
  // The popup is left open on purpose until the account is gone, and is closed only near the end.
  const [login] = await Promise.all([page.waitForEvent('popup'), button(page, 'Link Account').click()])
  await button(page, 'Delete Account').click()
  const requestDeletion = async (choice: string) => {
    await button(page, 'Delete My Account').click()
    await page.getByRole('dialog', {name: 'Are you sure?'}).getByRole('button', {name: choice, exact: true}).click()
  }
  const deletion = async () => (await backEnd.user(PLUS)).deletion
  await requestDeletion('Cancel')
  await backEnd.fault({match: 'CreateAccountDeletionRequest', mode: 'error', message: 'Out of order'})
  await requestDeletion('Delete My Account')
  await page.getByRole('dialog', {name: 'Submission Error'}).getByRole('button', {name: 'Close', exact: true}).click()
  // Covers both attempts above, the cancelled one and the one the server answered with an error.
  expect(await deletion()).toBeNull()

  // The request arrives, but its response is lost.
  await backEnd.fault({match: 'CreateAccountDeletionRequest', mode: 'cut'})
  await requestDeletion('Delete My Account')
  // The app takes the lost answer for a success, and the server has indeed recorded the deletion.
  await page.getByRole('dialog', {name: "We'll miss you!"}).getByRole('button', {name: 'Close', exact: true}).click()
  expect(await deletion()).toBe('deleting')

  const {id} = await backEnd.user(PLUS)
  // Reports that are still to be sent to external services belong to the device.
  const stored = await page.evaluate(() =>
    Object.entries({...localStorage})
      .filter(([key]) => !key.startsWith('services.'))
      .flat()
      .join(),
  )
  // Filtering the marks instead of testing each one makes a failure name exactly those that are
  // still stored.
  expect([id, PLUS, 'Paula', 'Last Log In'].filter(mark => stored.includes(mark))).toEqual([])
  // The popup that was still open sends no more requests for the deleted user.
  await login.close()
  await signIn(page, 'free@example.com')
  expect((await backEnd.requests()).filter(({status}) => status === 401)).toEqual([])
})
