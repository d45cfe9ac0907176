import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {home, journey} from './support/journey'

// The page prints what the layers below the screens know.

const chapter = (page: Page, name: string) => page.getByRole('region', {name, exact: true})
const fact = (page: Page, of: string, name: string) =>
  chapter(page, of)
    .getByRole('row')
    .filter({has: page.getByRole('rowheader', {name, exact: true})})
    .getByRole('cell')

async function open(page: Page) {
  await page.goto(`${home}data/`)
  await chapter(page, 'Listener').waitFor()
}

async function signIn(page: Page, address: string) {
  await page.getByLabel('E-mail').fill(address)
  await page.getByLabel('Password').fill('Listen-1234')
  await page.getByRole('button', {name: 'Sign in'}).click()
  await page.getByRole('button', {name: 'Sign out'}).waitFor()
}

type Column = 'id' | 'title' | 'audio' | 'Dolby Atmos' | 'video' | 'length' | 'date' | 'picture' | 'description'

/** The table of episodes, by id. */
async function readEpisodes(page: Page): Promise<Record<string, Record<Column, string>>> {
  const table = chapter(page, 'Episodes')
  await table.getByRole('cell').first().waitFor()
  const [names = [], ...rows] = await table.getByRole('row').evaluateAll(found => found.map(row => [...row.children].map(cell => cell.textContent ?? '')))
  return Object.fromEntries(rows.map(cells => [cells[0], Object.fromEntries(names.map((name, index) => [name, cells[index]])) as Record<Column, string>]))
}

journey('each tier hears its own stream of every kind of episode, and an upgrade arrives without a reload', async ({page, backEnd}) => {
  await open(page)
  await signIn(page, 'free@example.com')
  await expect.poll(() => fact(page, 'Listener', 'tier').textContent()).toBe('free')
  const free = await readEpisodes(page)
  await expect.poll(() => fact(page, 'Heard', 'last').textContent()).toMatch(/, 55 %$/)
  await expect.poll(() => fact(page, 'Heard', 'next').textContent()).not.toMatch(/^(loading|none)$/)

  await backEnd.changeListener('free@example.com', {entitlement: 'brimolaPlus'})
  await expect.poll(() => fact(page, 'Listener', 'tier').textContent()).toBe('brimolaPlus')
  const plus = await readEpisodes(page)

  const streams = (id: string) => [free, plus].map(episodes => [episodes[id]?.audio, episodes[id]?.['Dolby Atmos'], episodes[id]?.video])
  const own = (feed: string, id: string) => `/media/${feed}/${id}`
  expect(streams('1006002:1')).toEqual([
    [own('free', '1006002:1.mp3'), 'none', 'none'],
    [own('plus', '1006002:1.mp3'), own('plus', '1006002:1.mp3'), 'none'],
  ])
  expect(streams('1006003')[1]?.[1]).toBe(own('atmos', '1006003.mp3'))
  expect(streams('1006004')).toEqual([
    [own('free', '1006004.mp3'), 'none', 'none'],
    [own('plus', '1006004.mp3'), own('plus', '1006004.mp3'), own('video', '1006004.m3u8')],
  ])
  expect(streams('1006006').map(([audio]) => audio)).toEqual(['plus only', own('plus', '1006006.mp3')])

  const days = (Date.parse(free['1006007']?.date ?? '') - Date.parse(plus['1006007']?.date ?? '')) / 86_400_000
  expect(Math.round(days), 'days of early access').toBe(7)
  expect(free['1006008']).toMatchObject({title: 'Bread & Roses', picture: expect.stringContaining('/art/')})
  expect(free['1006001']?.length).toBe('1h2m')
})

journey('a short loss of the network is passed over, a long one is noticed, and so is its end', async ({page, backEnd}) => {
  await page.clock.install()
  await open(page)
  const pass = (seconds: number) => page.clock.runFor(seconds * 1000)
  const reported = (state: string) => expect.poll(() => fact(page, 'Network', 'reported').textContent()).toBe(state)
  const shown = (state: string) => expect.poll(() => fact(page, 'Network', 'shown').textContent()).toBe(state)
  await reported('online')

  await page.context().setOffline(true)
  await reported('offline')
  await pass(3)
  await shown('online')
  await page.context().setOffline(false)
  await reported('online')
  await pass(6)
  await shown('online')

  await page.context().setOffline(true)
  await reported('offline')
  await pass(6)
  await shown('offline')
  await page.context().setOffline(false)
  await shown('online')

  // The question whether the address answers after all outlives the loss.
  const asked = async () => (await backEnd.requests()).filter(({path}) => path === '/rest').length
  await page.getByRole('button', {name: 'Report a loss'}).click()
  await reported('offline')
  await backEnd.fault({match: '/rest', mode: 'hang'})
  const before = await asked()
  await pass(5)
  await expect.poll(asked).toBe(before + 1)
  await page.getByRole('button', {name: 'Report its end'}).click()
  await reported('online')
  await pass(4)
  await page.waitForTimeout(300)
  await shown('online')
})

journey('the configuration is asked for once a launch, and what is wrong in it changes nothing, now or later', async ({page, backEnd}) => {
  const asked = async () => (await backEnd.requests()).filter(({path}) => path.startsWith('/config/')).length
  const value = (name: string) => fact(page, 'Configuration', name).textContent()
  await backEnd.control('PUT', '/test/config', {settings: {support_email: 'new@example.com', wordmark_list: 'text', ping_check: null}})
  await open(page)
  await expect.poll(() => value('support_email')).toBe('new@example.com')
  const builtIn = [await value('wordmark_list'), await value('ping_check')]
  expect(builtIn.map(text => JSON.parse(text ?? ''))).toEqual([expect.any(Array), expect.objectContaining({ipv4: expect.any(String)})])

  await backEnd.fault({match: '/config/', mode: 'cut', times: 0})
  await open(page)
  await expect.poll(() => value('fetchedRemoteConfig')).toBe('true')
  await page.waitForTimeout(1500)
  expect([await value('support_email'), await value('wordmark_list'), await value('ping_check')]).toEqual(['new@example.com', ...builtIn])
  expect(await asked()).toBe(2)
})

journey('events travel as text, and refused services hear nothing more', async ({page, backEnd}) => {
  await open(page)
  await signIn(page, 'free@example.com')
  const event = page.getByRole('button', {name: 'Send an event'})
  const offer = page.getByRole('button', {name: 'Send to marketing'})
  const arrived = async (service: string) => (await backEnd.records({service, kind: 'event'})).length
  await event.click()
  await offer.click()
  await expect.poll(() => arrived('marketing')).toBe(1)
  const [first] = await backEnd.records({service: 'analytics', name: 'Item-Selected'})
  expect(first?.properties).toMatchObject({item_count: '3', is_plus: 'false', shows: 'Kiln,Small Hours', place: '{"row":1}'})
  expect(Object.values(first?.properties ?? {}).every(value => typeof value === 'string' && value)).toBe(true)

  await page.getByRole('button', {name: 'Choose consent'}).click()
  await page.getByRole('button', {name: 'Refuse all'}).click()
  const nobody = async () => (await backEnd.records({service: 'monitoring', kind: 'user', name: 'identifier'})).at(-1)?.properties.value
  await expect.poll(nobody).toBeNull()
  const before = [await arrived('analytics'), await arrived('marketing')]
  await event.click()
  await offer.click()
  await page.waitForTimeout(2500)
  expect([await arrived('analytics'), await arrived('marketing')]).toEqual(before)
})

journey('no token shows in a log, a report, a request label or the open storage, and none of it reaches the next listener', async ({page, backEnd}) => {
  const printed: string[] = []
  page.on('console', message => void printed.push(message.text()))
  const secrets = new Set<string>(['Listen-1234'])
  page.on('response', async response => {
    if (!response.url().endsWith('/userpool')) return
    const {AuthenticationResult = {}} = await response.json().catch(() => ({}))
    for (const text of [AuthenticationResult.IdToken, AuthenticationResult.AccessToken, AuthenticationResult.RefreshToken]) if (text) secrets.add(text)
  })
  await open(page)
  await signIn(page, 'new@example.com')
  const {token} = (await backEnd.control('POST', '/test/provider-token', {provider: 'Google', email: 'linked@example.com'})) as {token: string}
  secrets.add(token)
  await page.getByLabel('Google token').fill(token)
  await page.getByRole('button', {name: 'Link'}).click()
  await expect.poll(() => fact(page, 'Listener', 'outcome').textContent()).toBe('LINKED, identities: 1')
  await page.waitForTimeout(2500)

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
  for (const secret of secrets) expect(inTheOpen.includes(secret), `${secret.slice(0, 12)}… is in the open`).toBe(false)

  await page.getByRole('button', {name: 'Sign out'}).click()
  await signIn(page, 'free@example.com')
  await expect.poll(() => fact(page, 'Listener', 'tier').textContent()).toBe('free')
  const signed = (await backEnd.requests()).filter(({operation}) => operation === 'GetCustomer').at(-1)
  expect(signed?.variables).toEqual({id: '00000000-0000-4000-8000-000000000001'})
})
