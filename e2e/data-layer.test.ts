import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {home, journey} from './support/journey'

// Until a screen links an identity to an account, this page does.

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
