/*
 * Starts the application under bad conditions, such as a silent or unreachable back end, corrupt
 * storage, or scripts that fail or throw, and checks which screen opens and whether the offline
 * notice shows. Many journeys first complete a healthy signed-in start, so that settings and the
 * user are stored, then cause the trouble and load the page again. That order matters, because the
 * second start can rely only on what the first one left on the device. The last journey covers the
 * back key in a simulated phone.
 */
import {readFileSync} from 'node:fs'
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {home, journey} from './support/journey'
import {findNetwork, leaveLogInPage, loseNetwork, meetLogInPage} from './support/network'
import {second} from './support/player'
import {button, logOut, openSignedIn, signIn, tab, text} from './support/signIn'

const offlineNotice = (page: Page) => page.getByRole('dialog', {name: "You're offline."})

/** Includes the tab while the offline notice covers it. */
const homeTab = (page: Page) => page.getByRole('tab', {name: 'Home', includeHidden: true})

/** Signs in, and waits until the device has cached this configuration for its next start. */
async function keepSettings(page: Page, backEnd: BackEnd, settings: Record<string, number | object>) {
  await backEnd.control('PUT', '/test/config', {settings})
  await openSignedIn(page)
  // The first setting must be a number, because it becomes the text to look for, for example
  // "network_check_timeout_ms":1500. An object there would turn into "[object Object]" and never
  // match.
  const [[name, value]] = Object.entries(settings) as [[string, number]] // all of them are stored at once
  // Runs in the page and searches every stored value, so it does not depend on the key under which
  // the configuration is kept.
  await page.waitForFunction(text => Object.values(localStorage).some(stored => stored.includes(text)), `"${name}":${value}`)
}

/**
 * Resolves when the transaction completes, not when the deletion is requested, so the record is
 * gone before the next page load.
 */
const forgetStoredUser = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open('protected')
        opening.onerror = reject
        opening.onsuccess = () => {
          const change = opening.result.transaction('texts', 'readwrite')
          change.objectStore('texts').delete('brimolaCachedUser')
          change.oncomplete = () => resolve()
        }
      }),
  )

const isBusyAtFirst = (backEnd: BackEnd) => backEnd.fault({match: '/userpool', mode: 'busy'})
const refuses = (backEnd: BackEnd) => backEnd.changeUser('free@example.com', {revoke: true})
/** The server has replaced the refresh token, but the response with the new one is lost. */
async function losesRenewal(backEnd: BackEnd) {
  await backEnd.control('PUT', '/test/token-rotation', {isOn: true})
  // Refusing the user's details as not authorized makes the application renew its tokens, and that
  // renewal then meets the cut below.
  await backEnd.fault({match: 'userpool.GetUser', mode: 'status', status: 400, body: {__type: 'NotAuthorizedException'}, times: 0})
  await backEnd.fault({match: 'userpool.GetTokensFromRefreshToken', mode: 'cut'})
}
/**
 * Leaves requests to the user pool and the ping without an answer, unlike isOutOfReach, where
 * connections fail for every path.
 */
const isSilent = async (backEnd: BackEnd) => {
  for (const match of ['/userpool', '/ping']) await backEnd.fault({match, mode: 'hang', times: 0})
}
const sendsNoPromotions = (backEnd: BackEnd) => backEnd.fault({match: '/marketing', mode: 'hang', times: 0})
const isOutOfReach = (backEnd: BackEnd) => backEnd.fault({match: '/', mode: 'drop', times: 0})

/**
 * The keys are the values of "opens" in the table below, and each function finds the element that
 * proves that screen is open.
 */
const shown = {
  Home: homeTab,
  Player: (page: Page) => page.getByTestId('miniplayer-title').locator('visible=true'),
  Welcome: (page: Page) => button(page, "Let's Go!"),
}

// The first cell of a row completes the title, the second causes the trouble, and the third holds
// the expectations. "as const" keeps "opens" a literal type, so that it can index "shown".
journey.for([
  ['the user pool is busy at first', isBusyAtFirst, {isStored: true, opens: 'Home', isForcedOffline: false}],
  ['the marketing service does not respond', sendsNoPromotions, {isStored: true, opens: 'Player', isForcedOffline: false}],
  ['the session was revoked', refuses, {isStored: true, opens: 'Welcome', isForcedOffline: false}],
  ['the response with the next refresh token is lost', losesRenewal, {isStored: true, opens: 'Welcome', isForcedOffline: false}],
  ['the user pool does not respond', isSilent, {isStored: true, opens: 'Home', isForcedOffline: true}],
  ['the user pool does not respond and no user is stored', isSilent, {isStored: false, opens: 'Welcome', isForcedOffline: false}],
  ['there is no network', isOutOfReach, {isStored: true, opens: 'Home', isForcedOffline: false}],
  ['there is no network and no user is stored', isOutOfReach, {isStored: false, opens: 'Welcome', isForcedOffline: false}],
] as const)('a start while %s', async ([_when, happens, {isStored, opens, isForcedOffline}], {page, backEnd}) => {
  // These short limits must be cached by a healthy start, since the next one may be unable to
  // fetch them.
  await keepSettings(page, backEnd, {network_check_timeout_ms: 1500, ping_check: {interval: 500, timeout: 400}})
  await happens(backEnd)
  if (!isStored) {
    // The icon has the same origin as the app, so its page can reach the same database while no
    // app code runs.
    await page.goto(`${home}favicon.ico`) // the app would store the user again
    await forgetStoredUser(page)
  }

  const started = Date.now()
  await page.goto(home)
  await shown[opens](page).waitFor()
  expect(Date.now() - started).toBeLessThan(7000) // the built-in timeout would take longer
  // These starts must show no notice at all. Only the forced offline case goes on, to check that
  // the notice leaves once the ping is answered again.
  if (!isForcedOffline) return expect(await offlineNotice(page).count()).toBe(0)
  await offlineNotice(page).waitFor()
  await backEnd.clearFaults()
  await offlineNotice(page).waitFor({state: 'detached'})
})

journey('a user who signs in after a start that timed out sees no offline notice', async ({page, backEnd}) => {
  await openSignedIn(page)
  // With both paths hanging, the reloaded app gets no answer and offers the downloads instead.
  for (const match of ['/userpool', '/graphql']) await backEnd.fault({match, mode: 'hang', times: 0})
  await page.reload()
  await button(page, 'Go to your downloads').click()
  await tab(page, 'Home').click()
  await backEnd.clearFaults()
  await logOut(page)
  await signIn(page)
  expect(await offlineNotice(page).count()).toBe(0)
})

// Each row pairs a way to lose the internet with the way to restore it. All of them take the page
// and the back end, and ignore what they do not need.
journey.for([
  ['without a network', loseNetwork, findNetwork],
  ['on a Wi-Fi without internet', (_: Page, backEnd: BackEnd) => isOutOfReach(backEnd), (_: Page, backEnd: BackEnd) => backEnd.clearFaults()],
  ['on a Wi-Fi with a login page', meetLogInPage, leaveLogInPage],
] as const)('a user who starts %s is offered their downloads, and Home loads once the internet is back', async ([_where, lose, find], {page, backEnd}) => {
  // Has to be cached before the network goes, as the reload cannot fetch it.
  await keepSettings(page, backEnd, {offline_buffer_duration_ms: 300})
  await lose(page, backEnd)
  await page.reload()
  await homeTab(page).waitFor()
  await offlineNotice(page).waitFor()

  await find(page, backEnd)
  await offlineNotice(page).waitFor({state: 'detached'})
  // Home must fill itself once the notice is gone, with no further reload.
  await page.getByText('New & Featured').locator('visible=true').waitFor()
  await page.getByTestId('miniplayer-title').locator('visible=true').waitFor()
})

journey('a start sends no request twice', async ({page, backEnd}) => {
  await openSignedIn(page)
  // Leaves the app for a plain file, so that the first start sends nothing more and the last
  // request number marks a clean boundary.
  await page.goto(`${home}favicon.ico`)
  await page.waitForTimeout(500) // until the requests of the first start have completed
  const before = (await backEnd.requests()).at(-1)?.number
  await page.goto(home)
  await page.getByTestId('Favorites List').waitFor({state: 'attached'}) // the other tabs mount after Home
  await page.waitForTimeout(500)
  // Requests without an operation are dropped. Variables are part of the key, so the same
  // operation with other variables is no duplicate.
  const queries = (await backEnd.requests(before)).flatMap(({operation, variables}) => (operation ? JSON.stringify([operation, variables]) : []))
  // Without this, a start that sent no queries would pass the next check.
  expect(queries.length).toBeGreaterThan(5)
  // Keeps the second and later copies: of a, b, a only the last a remains, because its first index
  // 0 is below 2.
  expect(queries.filter((query, index) => queries.indexOf(query) < index)).toEqual([])
})

journey('the application starts and plays even if all stored data is corrupt', async ({page}) => {
  await openSignedIn(page)
  // Broken JSON first, then valid JSON of the wrong shape: null, a string, an object with a null
  // field and an array that holds null.
  for (const text of ['{', 'null', '"text"', '{"a": null}', '[null]']) {
    await page.evaluate(corrupt => {
      for (const name of Object.keys(localStorage)) if (name !== 'services.device') localStorage.setItem(name, corrupt)
    }, text)
    await page.reload()
    await page.getByTestId('miniplayer-title').locator('visible=true').waitFor()
    for (const name of ['My Library', 'Search', 'Home']) await tab(page, name).click()
    await page.getByTestId('miniPlayer-play-pause-button-playing').click()
    await page.getByTestId('miniPlayer-play-pause-button-paused').waitFor()
  }
})

journey('a script that fails to load leaves the rest usable, and loads when the user tries again', async ({page, backEnd}) => {
  const [scripts, welcome, later] = ['**/index-*.js', '**/AuthNavigator-*.js', '**/later-*.js']
  // Each script is blocked separately and released at its own step, so every stage fails once
  // before it can succeed.
  for (const file of [scripts, welcome, later]) await page.route(file, route => route.abort())
  await backEnd.fault({match: '/media/free', mode: 'status', status: 404})
  await page.goto(home)
  await page.unroute(scripts)
  const tryAgain = button(page, 'Try Again')
  await tryAgain.waitFor()
  await page.unroute(welcome)
  await tryAgain.click()
  await signIn(page)

  await text(page, 'New & Featured').waitFor()
  await tab(page, 'My Library').click()
  await tryAgain.waitFor()
  await page.unroute(later)
  // Opening another tab, with the script available again, takes the place of a click on Try Again.
  await tab(page, 'Downloads').click()

  // The player was in that script too: its episode had failed to load before.
  await button(page, 'Play/Pause').click()
  await expect.poll(() => second(page)).toBeGreaterThan(0)
})

journey('after an error during rendering, a button restarts the application', async ({page}) => {
  const file = '**/AuthNavigator-*.js'
  await page.route(file, route => {
    const script = readFileSync(`.build/web${new URL(route.request().url()).pathname}`, 'utf8')
    // In the replacement, $& stands for the matched text, so the throw becomes the first statement
    // of the function and fails when it renders.
    return route.fulfill({contentType: 'text/javascript', body: script.replace('.AuthNavigator=function(){', '$&throw new Error("It is broken");')})
  })
  await page.goto(home)
  await page.getByText('Error: It is broken').waitFor()
  // Has to come before the restart, which would otherwise load the altered script again.
  await page.unroute(file)
  await button(page, 'restart the app').click()
  await button(page, "Let's Go!").waitFor()
})

journey('the back key returns through the tabs in the order visited, and each tab keeps its screens', async ({device}) => {
  const {page} = await device({width: 1100, height: 900})
  await page.goto(`${home}?devices=1`)
  const phone = await (await page.locator('iframe').elementHandle())?.contentFrame()
  if (!phone) throw new Error('The panel shows no phone.')
  // The helpers expect a Page, while this is a Frame. The cast works as long as they use only
  // methods that both have.
  const inPhone = phone as unknown as Page
  const pressBack = () => page.getByTestId('device-phone-back').click()
  const shown = (name: string) => phone.getByRole('tab', {name, selected: true}).waitFor()
  await signIn(inPhone)

  await phone.getByText('Second Wind', {exact: true}).locator('visible=true').first().click()
  await phone.getByTestId('episode-title').first().waitFor()
  await tab(inPhone, 'My Library').click()
  await tab(inPhone, 'Search').click()
  // The tabs were visited as Home, My Library, Search, so going back gives My Library and then
  // Home.
  await pressBack()
  await shown('My Library')
  await pressBack()
  await shown('Home')

  // Home is already selected here. Pressing it again must leave the episode open, and only the
  // back key after that returns to the first screen.
  await tab(inPhone, 'Home').click()
  await page.waitForTimeout(300) // a stack that returned to its first screen would do so a frame later
  expect(await phone.getByTestId('episode-title').locator('visible=true').count()).toBeGreaterThan(0)
  await pressBack()
  await phone.getByText('New & Featured').locator('visible=true').waitFor()
})
