import type {Page} from 'playwright-core'
import {home} from './world'

// Only visible elements, because hidden tabs stay mounted.
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', {name, exact: true}).locator('visible=true')
export const field = (page: Page, name: string) => page.getByLabel(name, {exact: true}).locator('visible=true')
/** Ignores announcements for screen readers. */
export const text = (page: Page, words: string) => page.getByText(words, {exact: true}).and(page.locator(':not([role=status])')).locator('visible=true')
export const tab = (page: Page, name: string) => page.getByRole('tab', {name, exact: true})

/** From the welcome screen to the email form. */
export async function chooseEmail(page: Page) {
  await button(page, "Let's Go!").click()
  await button(page, 'Sign In email').click()
}

/** Signs in from the email form. */
export async function logIn(page: Page, address = 'free@example.com') {
  await field(page, 'Email Input').fill(address)
  await button(page, 'Continue').click()
  await field(page, 'Password Input').fill('Listen-1234')
  await button(page, 'Log In').click()
}

/** Signs in from the welcome screen and waits for Home. */
export async function signIn(page: Page, address?: string) {
  await chooseEmail(page)
  await logIn(page, address)
  await tab(page, 'Home').waitFor()
}

export async function openSignedIn(page: Page, address?: string) {
  await page.goto(home)
  await signIn(page, address)
}

/** Logs out from Home and waits for the welcome screen. */
export async function logOut(page: Page) {
  await button(page, 'App Settings').click()
  await button(page, 'Log Out').click()
  await page.getByRole('alertdialog', {name: 'Log Out'}).getByRole('button', {name: 'Log Out'}).click()
  await button(page, "Let's Go!").waitFor()
}
