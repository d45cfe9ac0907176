/*
 * Drives the email form and the password form in a browser page while the back end injects faults
 * and counts requests. The first journey stays with one email form and submits a series of
 * addresses, and the second starts at the password form and ends with a reload while signed in.
 * Each fault or user change is set just before the click that should meet it, so the steps depend
 * on their order.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {home, journey} from './support/journey'
import {button, chooseEmail, field, tab, text} from './support/signIn'

async function openEmail(page: Page) {
  await page.goto(home)
  await chooseEmail(page)
}

async function openPassword(page: Page, address: string) {
  await openEmail(page)
  await field(page, 'Email Input').fill(address)
  await button(page, 'Continue').click()
  await text(page, 'Log In').first().waitFor()
}

journey('the email form continues with a valid address, and explains why another cannot sign in here', async ({page, backEnd}) => {
  // Fetches the request list again at each call, so the count is that of the moment.
  const lookUps = async () => (await backEnd.requests()).filter(({operation}) => operation === 'LookUpUser').length
  await openEmail(page)
  const email = field(page, 'Email Input')
  const next = button(page, 'Continue')

  await email.fill('ada@example')
  await next.click()
  await text(page, 'Enter a valid email address').waitFor()
  // The malformed address was stopped in the page, before any lookup.
  expect(await lookUps()).toBe(0)

  await email.fill('google@example.com')
  await next.click()
  await text(page, 'This address signs in with Google, Apple or Amazon.').waitFor()
  await expect.poll(() => next.evaluate(element => element === document.activeElement), {message: 'the keyboard stays open'}).toBe(true)

  await email.fill('leaving@example.com')
  await next.click()
  await page.getByRole('alertdialog', {name: 'Your account has been deleted'}).getByRole('button', {name: 'Cancel'}).click()

  await backEnd.fault({match: 'LookUpUser', mode: 'error', message: 'Out of order'})
  await email.fill('free @example.com')
  await next.click()
  await text(page, 'Something went wrong.').waitFor()
  expect(await email.inputValue()).toBe('free@example.com')

  // A stale response does not navigate after the user has gone back.
  await backEnd.fault({match: 'LookUpUser', mode: 'delay', ms: 2000})
  await next.click()
  await text(page, 'Processing').waitFor()
  await button(page, 'Back').click()
  // Outlasts the 2000 ms delay, so the late response arrives while the user is off the form. Had
  // it navigated, the next click would not find its button.
  await page.waitForTimeout(2200)
  await button(page, 'Sign In email').click()
  // Nothing is filled in again: the form must still hold the address from before.
  await next.click()
  await field(page, 'Password Input').waitFor()
})

journey('a failed log-in shows the reason and keeps the input, and the user stays signed in after the next attempt', async ({page, backEnd}) => {
  await openPassword(page, 'Free@Example.com')
  const password = field(page, 'Password Input')
  const refusal = text(page, 'Login Unsuccessful. Incorrect username and/or password.')

  await field(page, 'Email Input').press('Enter')
  // Types into whatever has the focus, which proves that Enter in the email field moved it to the
  // password.
  await page.keyboard.type('Listen-123')
  await password.press('Enter')
  await refusal.waitFor()
  await password.fill('Listen-1234')
  // Editing the password is enough to remove the refusal, without another attempt.
  await refusal.waitFor({state: 'detached'})
  expect(await field(page, 'Email Input').inputValue()).toBe('Free@Example.com')

  await backEnd.fault({match: 'userpool.InitiateAuth', mode: 'drop', times: 0})
  await button(page, 'Log In').click()
  await text(page, 'Something went wrong').waitFor()
  await backEnd.clearFaults()

  await backEnd.changeUser('free@example.com', {resetPassword: true})
  await button(page, 'Log In').click()
  await page.getByRole('alertdialog', {name: 'Reset Password'}).getByRole('button', {name: 'Cancel'}).click()
  await backEnd.changeUser('free@example.com', {resetPassword: false})

  await button(page, 'Log In').click()
  await tab(page, 'Home').waitFor()
  // Home must appear again without a log-in, so the session outlives the page.
  await page.reload()
  await tab(page, 'Home').waitFor()
})
