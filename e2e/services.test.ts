/*
 * Drives the app in a real browser against a controllable back end and checks what crosses the
 * border to outside services: media streams, live updates, configuration, analytics, marketing and
 * monitoring. A journey sets up accounts or faults through backEnd, acts on the page, and then
 * compares the page's texts with the requests and records that the back end has kept. Baselines
 * such as a request number or an event count are taken before the action they are compared with,
 * so moving them changes what is proved. Checks that something is absent come after a wait or a
 * positive check, because they would otherwise pass before the app had done anything.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork, setOnline} from './support/network'
import {pause, play} from './support/player'
import {button, logOut, openSignedIn, signIn, text} from './support/signIn'

// Data from and to external services.

const FREE = 'free@example.com'

/**
 * Pairs of title and id: the title finds the row on the page, the id finds the media request on
 * the back end. The const assertion keeps them as two-element tuples, which playStream requires.
 */
const EPISODES = {
  plain: ['The Cook Who Lost Her Sense of Smell', '1006002:1'],
  atmos: ['A Street, Recorded from the Middle', '1006003'],
  video: ['The Tightrope Walker’s Kitchen', '1006004'],
  plusOnly: ['What We Cut', '1006006'],
} as const

const row = (page: Page, title: string) => page.getByTestId(`episode-card-${title}`)

/** Plays an episode from its row and returns the path of the requested stream, without the episode's id. */
async function playStream(page: Page, backEnd: BackEnd, [title, id]: readonly [string, string]) {
  // Marks where the log stands before the press. The same episodes are played again after the
  // upgrade, and without this mark the stream of the first round would be found instead of the new
  // one.
  const before = (await backEnd.requests()).at(-1)?.number
  await row(page, title).getByRole('button', {name: /^Play/}).click()
  // Looks only at media paths with this id, so artwork and other requests do not count. For id
  // 1006003 a path /media/free/1006003.mp3 is found, and the function returns /media/free/.mp3,
  // which names just tier and format.
  const stream = async () => (await backEnd.requests(before)).find(({path}) => path.startsWith('/media/') && path.includes(id))?.path
  await expect.poll(stream).toBeDefined()
  // The player covers the list, so it has to be gone before the next row can be pressed.
  await page.getByTestId('player-hide-button').click()
  await page.getByTestId('player-screen').waitFor({state: 'hidden'}) // a press while it slides away would scroll the list and miss the button
  return (await stream())?.replace(id, '')
}

// After sign-in the page is never loaded again, so both changes of tier must reach the running app
// by themselves.
journey('each subscription tier gets its own streams, and an upgrade applies without a reload', async ({device, backEnd}) => {
  // Tall enough for all rows at once.
  const {page} = await device({height: 2600})
  // Does nothing until it is replaced near the end. The socket handler reads the variable for each
  // start message, so the replacement also works for the route set up here.
  let beforeUpdates = async () => {}
  // Must be registered before the page is opened, since only sockets created afterwards are
  // routed. Messages from the server pass through by themselves, but those from the page have to
  // be forwarded by hand once onMessage is in use.
  await page.routeWebSocket(/realtime/, socket => {
    const server = socket.connectToServer()
    socket.onMessage(async message => {
      // Holds the start message back until the hook has finished, so the server cannot begin live
      // updates before the hook's change is stored.
      if (String(message).includes('"start"')) await beforeUpdates()
      server.send(message)
    })
  })
  await page.goto(`${withDevices}&os=ios`)
  await signIn(page, FREE)
  await setDevice(page, 'phone', {spatial: true})
  await button(page, 'Open Window Home').click()
  const {plain, atmos, video, plusOnly} = EPISODES
  // Takes the displayed day, such as "Mar 15, 2024", out of the row's whole text and turns it into
  // local midnight in milliseconds.
  const date = async () => {
    const content = await row(page, 'The Goalkeeper Listens').textContent()
    return Date.parse(/[A-Z][a-z]{2} \d+, \d{4}/.exec(content ?? '')?.[0] ?? '')
  }
  await row(page, plain[0]).waitFor()
  const freeDate = await date()
  expect(await playStream(page, backEnd, plain)).toBe('/media/free/.mp3')
  expect(await playStream(page, backEnd, atmos)).toBe('/media/free/.mp3')
  expect(await playStream(page, backEnd, video)).toBe('/media/free/.mp3')
  // On the free tier this row has an upsell where the others have a play button, so it is played
  // only in the second round.
  await row(page, plusOnly[0]).getByTestId('episode-play-upsell').waitFor()
  // The row is still marked as a video, although the free tier has just been given an mp3 for it.
  await row(page, video[0]).getByRole('img', {name: 'Video,', exact: true}).waitFor()
  await text(page, 'Bread & Roses').first().waitFor()
  expect(await row(page, 'A Drummer on the Fourth Floor').getByTestId('episode-duration').textContent()).toBe('1h2m')

  // The upgrade must wait for the live subscription: a change made earlier would have no listener,
  // and the page would not learn of it this way.
  await expect.poll(async () => (await backEnd.user(FREE)).subscriptions, {message: 'live updates'}).toBe(1)
  await backEnd.changeUser(FREE, {entitlement: 'brimolaPlus'})
  await row(page, plusOnly[0])
    .getByRole('button', {name: /^Play remaining/})
    .waitFor()
  // Subscribers see the episode dated a week earlier: Mar 15 becomes Mar 8, and the difference
  // divided by the 86,400,000 milliseconds of a day is 7. Rounding absorbs the hour that a change
  // to or from summer time adds or removes between two local midnights.
  await expect.poll(async () => Math.round((freeDate - (await date())) / 86_400_000), {message: 'days of early access'}).toBe(7)
  expect(await playStream(page, backEnd, plain)).toBe('/media/plus/.mp3')
  expect(await playStream(page, backEnd, atmos)).toBe('/media/atmos/.mp3')
  expect(await playStream(page, backEnd, plusOnly)).toBe('/media/plus/.mp3')
  expect(await playStream(page, backEnd, video)).toBe('/media/video/.m3u8')

  await setDevice(page, 'network', {connection: 'cellular'})
  // On cellular this press brings up the tip. Once the tip is closed, play has to be pressed in
  // the player, and the pause button then proves that playback runs.
  await row(page, atmos[0]).getByRole('button', {name: /^Play/}).click()
  await page.getByRole('dialog', {name: 'Tip: Save Cell Data'}).getByRole('button', {name: 'close', exact: true}).click()
  await play(page).click()
  await pause(page).waitFor()

  // The tier changes after the returning app has fetched it, but before live updates have started.
  await page.getByTestId('player-hide-button').click()
  // Has to be set before the phone becomes active again, because the handler above calls it when
  // the returning app sends its start message.
  beforeUpdates = () => backEnd.changeUser(FREE, {entitlement: 'free'})
  await pressDevice(page, 'phone', 'background')
  await pressDevice(page, 'phone', 'active')
  await row(page, plusOnly[0]).getByTestId('episode-play-upsell').waitFor()
})

journey('a serial show offers to continue the current episode, and the next one after it has ended', async ({page, backEnd}) => {
  await openSignedIn(page, FREE)
  const offered = async (title: string) => {
    await text(page, 'The Long Ferry').first().click()
    await page.getByTestId('continue-listening-card-title').getByText(title, {exact: true}).waitFor()
  }
  await offered('The Man Who Slept Standing')
  // 1001011 is the id of the episode offered first. At 100 percent it counts as ended, and the
  // offer moves on to the next of the series.
  await backEnd.changeUser(FREE, {history: [{episodeID: '1001011', percentageCompleted: 100}]})
  await page.reload()
  await offered('Mrs Oduya’s Umbrella')
})

journey('an offline notice appears only for a long loss of the network, and disappears once it is back', async ({page, backEnd}) => {
  // Installed before the page is opened, so that the app's timers run on the controlled clock from
  // the start.
  await page.clock.install()
  await page.goto(withDevices)
  await signIn(page, FREE)
  const notice = page.getByRole('dialog', {name: "You're offline."})
  const pass = (seconds: number) => page.clock.runFor(seconds * 1000)
  // Waits until the page itself knows of the change, because time that passes before that would
  // not count as part of the loss.
  const lose = async (isLost: boolean) => {
    await page.context().setOffline(isLost)
    await expect.poll(() => page.evaluate(() => navigator.onLine)).toBe(!isLost)
  }

  // The target lies ten seconds ahead because the clock goes on until the call arrives and can
  // only be moved forward.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000)) // so that a slow machine does not prolong the loss
  await lose(true)
  // Three seconds of loss and six after it make nine, more than the seven that bring up the notice
  // below. A timer that went on after the return would therefore have shown it by now.
  await pass(3)
  await lose(false)
  await pass(6)
  expect(await notice.count()).toBe(0)
  await page.clock.resume()
  await lose(true)
  await pass(7)
  await notice.waitFor()
  await lose(false)
  await notice.waitFor({state: 'detached'})

  // A connectivity check that is still pending when the network returns must not show the notice.
  const checks = async () => (await backEnd.requests()).filter(({path}) => path === '/rest').length
  // The check gets no answer, so it is still pending when the page goes online again.
  await backEnd.fault({match: '/rest', mode: 'hang'})
  const before = await checks()
  // Changes only what the page believes. With the context offline, the check could not reach the
  // back end and would not be counted.
  await page.evaluate(setOnline, false)
  await pass(5)
  // Makes sure that a check is really under way; otherwise the absence of the notice would prove
  // nothing.
  await expect.poll(checks).toBeGreaterThan(before)
  await page.evaluate(setOnline, true)
  await pass(4)
  await page.waitForTimeout(300)
  expect(await notice.count()).toBe(0)
})

journey('the configuration is fetched once per launch, and invalid values in it fall back to the defaults, also from the cache', async ({page, backEnd}) => {
  const fetches = async () => (await backEnd.requests()).filter(({path}) => path.startsWith('/config/')).length
  // Changed before the app starts, so its first fetch gets these values. They have to be judged
  // one by one: the usable first text must appear below together with the default texts for the
  // others.
  await backEnd.control('PATCH', '/test/config', {
    privacy_policy_button: 'You and your data',
    terms_of_service_button: '',
    cookie_consent: {button_text: ''},
    ad_consent: 'text',
    wordmark_list: 'text',
    ping_check: null,
    network_check_timeout_ms: 0,
  })
  await openSignedIn(page, FREE)
  const expectTexts = async () => {
    await button(page, 'App Settings').click()
    for (const link of ['You and your data', 'Terms of Service', 'Your Ads Privacy Choices', 'Privacy Preferences']) await text(page, link).waitFor()
  }
  await expectTexts()
  expect(await fetches()).toBe(1)

  // The request still arrives and is counted, but its answer is lost, so the texts after the
  // reload can only come from the cache. The count of two also shows that the app does not ask
  // again.
  await backEnd.fault({match: '/config/', mode: 'cut', times: 0})
  await page.reload()
  await expectTexts()
  expect(await fetches()).toBe(2)
})

journey('services that the user has refused receive nothing more, even if the refusal was made offline', async ({page, backEnd}) => {
  await openSignedIn(page, FREE)
  await button(page, 'App Settings').click()
  const toggle = page.getByRole('switch', {name: 'Continuous Play'})
  await toggle.click()
  const switched = async () => (await backEnd.records({service: 'analytics', name: 'Item-Selected'})).at(-1)?.properties
  await expect.poll(switched).toMatchObject({continuous_play: 'false', screen_name: 'Settings'})
  const countEvents = async () => Promise.all(['analytics', 'marketing'].map(async service => (await backEnd.records({service, kind: 'event'})).length))
  // Marketing must have received something before the refusal; unchanged counts would otherwise
  // mean nothing. The check above does the same for analytics.
  await expect.poll(async () => (await countEvents())[1]).toBeGreaterThan(0)

  await loseNetwork(page)
  await page.reload()
  await button(page, 'App Settings').click()
  await text(page, 'Privacy Preferences').click()
  await page.getByRole('button', {name: 'Refuse all'}).click()
  // Counted after the refusal but before the next press, so that press is the first action that
  // must not be reported, not even once the network is back.
  const before = await countEvents()
  await toggle.click()
  await findNetwork(page)
  const reportedUser = async () => (await backEnd.records({service: 'monitoring', kind: 'user', name: 'identifier'})).at(-1)?.properties.value
  await expect.poll(reportedUser).toBeNull()

  // The next start reads the refusal from storage. Its logs must not identify the user either.
  const monitored = await backEnd.records({service: 'monitoring'})
  const {id} = await backEnd.user(FREE)
  // The consent service never answers, which leaves the stored refusal as the only thing the app
  // can go by.
  await backEnd.fault({match: '/consent', mode: 'hang', times: 0})
  // Makes the next start log a storage error about keys that contain the user's id, a log that
  // could easily give the user away.
  await page.evaluate(id => {
    for (const key of Object.keys(localStorage).filter(key => key.includes(id))) localStorage.setItem(key, 'damaged')
  }, id)
  await page.reload()
  await button(page, 'App Settings').click()
  await button(page, /^Delete All Downloads/).click()
  await button(page, 'Confirm').click()
  await page.waitForTimeout(2500)
  expect(await countEvents()).toEqual(before)
  const monitoredSince = (await backEnd.records({service: 'monitoring'})).slice(monitored.length)
  // Both logs must have arrived, or the check for the user's id after this would pass on an empty
  // list.
  expect(monitoredSince.map(({name}) => name)).toEqual(expect.arrayContaining([expect.stringContaining('getAsyncStorageItem'), 'Deleting All Penthera Assets']))
  expect(monitoredSince.filter(record => record.user || JSON.stringify(record).includes(id))).toEqual([])
})

journey('no token leaks into logs, reports, request headers or unprotected storage, and the next user starts clean', async ({page, backEnd}) => {
  const printed: string[] = []
  page.on('console', message => void printed.push(message.text()))
  const secrets = new Set<string>(['Listen-1234'])
  // The listeners are attached before sign-in, so the first tokens are caught too. A body that is
  // not JSON and an answer without a result both end as an empty object and add nothing.
  page.on('response', async response => {
    if (!response.url().endsWith('/userpool')) return
    const {AuthenticationResult = {}} = await response.json().catch(() => ({}))
    for (const token of [AuthenticationResult.IdToken, AuthenticationResult.AccessToken, AuthenticationResult.RefreshToken]) if (token) secrets.add(token)
  })
  let identityToken = ''
  page.on('request', request => {
    const {federatedIdToken} = request.url().endsWith('/graphql') ? request.postDataJSON().variables : {}
    if (federatedIdToken) identityToken = federatedIdToken
  })
  await openSignedIn(page, 'new@example.com')
  await button(page, 'App Settings').click()
  await button(page, /^My Account/).click()
  await page.getByRole('switch', {name: 'Google'}).click()
  // Waiting starts before the press, since a popup that opens quickly would otherwise be missed.
  const opening = page.waitForEvent('popup')
  await button(page, 'Link Account').click()
  const popup = await opening
  // The popup closes in response to the click, which may make the click itself fail, so that error
  // is ignored and the close event decides.
  await Promise.all([
    popup.waitForEvent('close'),
    popup
      .getByText('nora@example.com')
      .click()
      .catch(() => undefined),
  ])
  await expect.poll(async () => (await backEnd.user('new@example.com')).identity).toHaveLength(1)
  await page.waitForTimeout(2500) // reports are sent in batches
  secrets.add(identityToken)

  const labels = (await backEnd.requests()).map(({headers}) => headers['x-emb-path'])
  // Shows that the labels are really there to be searched, including the one of the request that
  // carried the identity token.
  expect(labels.some(label => label?.includes('LinkFederatedIdentity'))).toBe(true)
  const unprotected = JSON.stringify([
    printed,
    labels,
    await backEnd.records(),
    await page.evaluate(() => [{...localStorage}, {...sessionStorage}, document.cookie]),
    await page.context().storageState(),
  ])
  // The password and the identity token make two, so at least two different tokens must have been
  // caught at sign-in.
  expect(secrets.size).toBeGreaterThan(3)
  expect(secrets.has('')).toBe(false)
  // The message quotes only the beginning of a secret, so a failing run does not print it whole.
  for (const secret of secrets) expect(unprotected.includes(secret), `${secret.slice(0, 12)}… has leaked`).toBe(false)

  await page.reload()
  await logOut(page)
  await signIn(page, FREE)
  const customerQuery = async () => (await backEnd.requests()).findLast(({operation}) => operation === 'GetCustomer')?.variables
  // The query must belong to the new user, and toEqual also rejects further variables left over
  // from the former one.
  await expect.poll(customerQuery).toEqual({id: '00000000-0000-4000-8000-000000000001'})
})
