import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import type {BackEnd} from './support/backEnd'
import {setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {findNetwork, loseNetwork} from './support/network'
import {button, logOut, openSignedIn, signIn, text} from './support/signIn'

// What comes from the outside services, and what goes to them.

const FREE = 'free@example.com'

const EPISODES = {
  plain: ['The Cook Who Lost Her Sense of Smell', '1006002:1'],
  atmos: ['A Street, Recorded from the Middle', '1006003'],
  video: ['The Tightrope Walker’s Kitchen', '1006004'],
  plusOnly: ['What We Cut', '1006006'],
} as const

const row = (page: Page, title: string) => page.getByTestId(`episode-card-${title}`)

/** Plays an episode from its row, and tells which of its streams was asked for. */
async function hear(page: Page, backEnd: BackEnd, [title, id]: readonly [string, string]) {
  const before = (await backEnd.requests()).at(-1)?.number
  await row(page, title).getByRole('button', {name: /^Play/}).click()
  const stream = async () => (await backEnd.requests(before)).find(({path}) => path.startsWith('/media/') && path.includes(id))?.path
  await expect.poll(stream).toBeDefined()
  await page.getByTestId('player-hide-button').click()
  return (await stream())?.replace(id, '')
}

journey('each tier hears its own stream of every kind of episode, and an upgrade arrives without a reload', async ({device, backEnd}) => {
  // Tall enough for all rows at once.
  const {page} = await device({height: 2600})
  await page.goto(`${withDevices}&os=ios`)
  await signIn(page, FREE)
  await setDevice(page, 'phone', {spatial: true})
  await button(page, 'Open Window Home').click()
  const {plain, atmos, video, plusOnly} = EPISODES
  const date = async () => {
    const words = await row(page, 'The Goalkeeper Listens').textContent()
    return Date.parse(/[A-Z][a-z]{2} \d+, \d{4}/.exec(words ?? '')?.[0] ?? '')
  }
  await row(page, plain[0]).waitFor()
  const freeDate = await date()
  expect(await hear(page, backEnd, plain)).toBe('/media/free/.mp3')
  expect(await hear(page, backEnd, atmos)).toBe('/media/free/.mp3')
  expect(await hear(page, backEnd, video)).toBe('/media/free/.mp3')
  await row(page, plusOnly[0]).getByTestId('episode-play-upsell').waitFor()
  await text(page, 'Bread & Roses').first().waitFor()
  expect(await row(page, 'A Drummer on the Fourth Floor').getByTestId('episode-duration').textContent()).toBe('1h2m')

  await backEnd.changeUser(FREE, {entitlement: 'brimolaPlus'})
  await row(page, plusOnly[0]).getByRole('button', {name: /^Play/}).waitFor()
  await expect.poll(async () => Math.round((freeDate - (await date())) / 86_400_000), {message: 'days of early access'}).toBe(7)
  expect(await hear(page, backEnd, plain)).toBe('/media/plus/.mp3')
  expect(await hear(page, backEnd, atmos)).toBe('/media/atmos/.mp3')
  expect(await hear(page, backEnd, plusOnly)).toBe('/media/plus/.mp3')
  expect(await hear(page, backEnd, video)).toBe('/media/video/.m3u8')
})

journey('a show that is heard in order offers the begun episode, and after its end the next one', async ({page, backEnd}) => {
  await openSignedIn(page, FREE)
  const offered = async (title: string) => {
    await text(page, 'The Long Ferry').first().click()
    await page.getByTestId('continue-listening-card-title').getByText(title, {exact: true}).waitFor()
  }
  await offered('The Man Who Slept Standing')
  await backEnd.changeUser(FREE, {history: [{episodeID: '1001011', percentageCompleted: 100}]})
  await page.reload()
  await offered('Mrs Oduya’s Umbrella')
})

journey('a short loss of the network is passed over, a long one is told, and so is its end', async ({page, backEnd}) => {
  await page.clock.install()
  await page.goto(withDevices)
  await signIn(page, FREE)
  const notice = page.getByRole('dialog', {name: "You're offline."})
  const pass = (seconds: number) => page.clock.runFor(seconds * 1000)
  const lose = async (isLost: boolean) => {
    await page.context().setOffline(isLost)
    await expect.poll(() => page.evaluate(() => navigator.onLine)).toBe(!isLost)
  }

  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000)) // a slow machine makes no loss longer
  await lose(true)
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

  // The question whether the address answers after all outlives the loss.
  const asked = async () => (await backEnd.requests()).filter(({path}) => path === '/rest').length
  await backEnd.fault({match: '/rest', mode: 'hang'})
  const before = await asked()
  await setDevice(page, 'network', {connection: 'none'})
  await pass(5)
  await expect.poll(asked).toBeGreaterThan(before)
  await setDevice(page, 'network', {connection: 'wifi'})
  await pass(4)
  await page.waitForTimeout(300)
  expect(await notice.count()).toBe(0)
})

journey('the configuration is asked for once a launch, and what is wrong in it changes nothing, now or later', async ({page, backEnd}) => {
  const asked = async () => (await backEnd.requests()).filter(({path}) => path.startsWith('/config/')).length
  await backEnd.control('PATCH', '/test/config', {
    privacy_policy_button: 'You and your data',
    ad_consent: 'text',
    wordmark_list: 'text',
    ping_check: null,
    network_check_timeout_ms: 0,
  })
  await openSignedIn(page, FREE)
  const look = async () => {
    await button(page, 'App Settings').click()
    await text(page, 'You and your data').waitFor()
    await text(page, 'Your Ads Privacy Choices').waitFor()
  }
  await look()
  expect(await asked()).toBe(1)

  await backEnd.fault({match: '/config/', mode: 'cut', times: 0})
  await page.reload()
  await look()
  expect(await asked()).toBe(2)
})

journey('refused services hear nothing more, also from who refuses them without a network', async ({page, backEnd}) => {
  await openSignedIn(page, FREE)
  await button(page, 'App Settings').click()
  const toggle = page.getByRole('switch', {name: 'Continuous Play'})
  await toggle.click()
  const switched = async () => (await backEnd.records({service: 'analytics', name: 'Item-Selected'})).at(-1)?.properties
  await expect.poll(switched).toMatchObject({continuous_play: 'false', screen_name: 'Settings'})
  const arrived = async () => Promise.all(['analytics', 'marketing'].map(async service => (await backEnd.records({service, kind: 'event'})).length))
  await expect.poll(async () => (await arrived())[1]).toBeGreaterThan(0)

  await loseNetwork(page)
  await page.reload()
  await button(page, 'App Settings').click()
  await text(page, 'Privacy Preferences').click()
  await page.getByRole('button', {name: 'Refuse all'}).click()
  const before = await arrived()
  await toggle.click()
  await findNetwork(page)
  const nobody = async () => (await backEnd.records({service: 'monitoring', kind: 'user', name: 'identifier'})).at(-1)?.properties.value
  await expect.poll(nobody).toBeNull()

  // The next start knows it by itself.
  await backEnd.fault({match: '/consent', mode: 'hang', times: 0})
  await page.reload()
  await button(page, 'App Settings').waitFor()
  await page.waitForTimeout(2500)
  expect(await arrived()).toEqual(before)
  expect((await backEnd.records({service: 'monitoring'})).filter(({user}) => user)).toEqual([])
})

journey('no token shows in a log, a report, a request label or the open storage, and none of it reaches the next listener', async ({page, backEnd}) => {
  const printed: string[] = []
  page.on('console', message => void printed.push(message.text()))
  const secrets = new Set<string>(['Listen-1234'])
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
  const opening = page.waitForEvent('popup')
  await button(page, 'Link Account').click()
  const popup = await opening
  await Promise.all([
    popup.waitForEvent('close'),
    popup
      .getByText('nora@example.com')
      .click()
      .catch(() => undefined),
  ])
  await expect.poll(async () => (await backEnd.user('new@example.com')).identity).toHaveLength(1)
  await page.waitForTimeout(2500) // reports travel together
  secrets.add(identityToken)

  const labels = (await backEnd.requests()).map(({headers}) => headers['x-emb-path'])
  expect(labels.some(label => label?.includes('LinkFederatedIdentity'))).toBe(true)
  const inTheOpen = JSON.stringify([
    printed,
    labels,
    await backEnd.records(),
    await page.evaluate(() => [{...localStorage}, {...sessionStorage}, document.cookie]),
    await page.context().storageState(),
  ])
  expect(secrets.size).toBeGreaterThan(3)
  expect(secrets.has('')).toBe(false)
  for (const secret of secrets) expect(inTheOpen.includes(secret), `${secret.slice(0, 12)}… is in the open`).toBe(false)

  await page.reload()
  await logOut(page)
  await signIn(page, FREE)
  const signed = async () => (await backEnd.requests()).findLast(({operation}) => operation === 'GetCustomer')?.variables
  await expect.poll(signed).toEqual({id: '00000000-0000-4000-8000-000000000001'})
})
