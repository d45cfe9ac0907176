import type {Page} from 'playwright-core'
import {home} from './world'

export const button = (page: Page, name: string) => page.getByRole('button', {name, exact: true}).locator('visible=true')
export const tab = (page: Page, name: string) => page.getByRole('tab', {name, exact: true})

/** From the welcome screen to Home's tabs. */
export async function signIn(page: Page, address = 'free@example.com') {
  await button(page, "Let's Go!").click()
  await button(page, 'Sign In email').click()
  await page.getByLabel('Email Input', {exact: true}).locator('visible=true').fill(address)
  await button(page, 'Continue').click()
  await page.getByLabel('Password Input', {exact: true}).locator('visible=true').fill('Listen-1234')
  await button(page, 'Log In').click()
  await tab(page, 'Home').waitFor()
}

export async function openSignedIn(page: Page, address?: string) {
  await page.goto(home)
  await signIn(page, address)
}
