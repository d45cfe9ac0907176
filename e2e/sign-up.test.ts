/*
 * Takes new users from the welcome screen through the name, password, details and shows, then
 * compares the result with what the back end stored. Every journey begins with enterName, which
 * leaves the page on the password form. Faults and settings go in through the back end before the
 * step that they affect.
 */
import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {home, journey} from './support/journey'
import {button, chooseEmail, field, tab, text} from './support/signIn'

/** Goes from the welcome screen to the password form. */
async function enterName(page: Page, address: string, name: string) {
  await page.goto(home)
  await chooseEmail(page)
  await field(page, 'Email Input').fill(address)
  await button(page, 'Continue').click()
  await field(page, 'Name Input').fill(name)
  await button(page, 'Next').click()
  await text(page, "Let's set up your account.").waitFor()
}

const WEAK = 'Your password must be at least 8 characters in length and include uppercase, lowercase, numerical and non-alphanumeric characters.'

journey('a new user creates an account and sees Home', async ({page, backEnd}) => {
  const signUps = async () => (await backEnd.requests()).filter(({operation}) => operation === 'userpool.SignUp').length
  // The leading space and the emoji must not reach the account: the last check expects the plain
  // name, under the address in lower case.
  await enterName(page, 'Zoe@Example.com', ' 🎉Zoë O’Hara')
  const password = field(page, 'Password Input')
  const create = button(page, 'Create Account')

  // Seven characters with all four kinds, so only the length is wrong. The next attempt,
  // "listening", is long enough but has lowercase letters only.
  await password.fill('Hear-12')
  await create.click()
  await text(page, WEAK).waitFor()
  expect(await signUps()).toBe(0)

  await password.fill('listening')
  // The old message must be gone before the next click, or the wait after it would match that one
  // and prove nothing.
  await text(page, WEAK).waitFor({state: 'detached'})
  await create.click()
  await text(page, WEAK).waitFor()

  // The log-in form removes spaces, so this one must too. The response is lost, so the account already exists at the next attempt.
  await password.fill('Listen 1234-')
  await backEnd.fault({match: 'userpool.SignUp', mode: 'cut'})
  await password.press('Enter')
  await text(page, 'Something went wrong').waitFor()
  await create.click()
  await tab(page, 'Home').waitFor()
  expect(await backEnd.user('zoe@example.com')).toMatchObject({name: 'Zoë O’Hara'})
})

journey('of two users who sign up with the same address at once, the second sees an error and keeps the input', async ({device}) => {
  const [first, second] = [(await device()).page, (await device()).page]
  // Both pages must reach the password form before either account exists. Once it does, the email
  // form leads to the log-in instead, as the end of this journey shows.
  await enterName(first, 'twin@example.com', 'Ada')
  await enterName(second, 'twin@example.com', 'Bea')
  for (const page of [first, second]) {
    await field(page, 'Password Input').fill('Listen-1234')
    await button(page, 'Create Account').click()
    // Home on the first page means that its account exists, so the second attempt is certain to
    // collide with it.
    if (page === first) await tab(page, 'Home').waitFor()
  }
  await text(second, 'Sorry, unable to create an account. Please try again.').waitFor()
  expect(await field(second, 'Password Input').inputValue()).toBe('Listen-1234')

  await button(second, 'Back').click()
  expect(await field(second, 'Name Input').inputValue()).toBe('Bea')
  await button(second, 'Back').click()
  // The same address now belongs to an account, so Continue opens the log-in form and not the name
  // form.
  await button(second, 'Continue').click()
  await text(second, 'Log In').first().waitFor()
})

journey('the details and shows that a new user chooses are saved to the account', async ({page, backEnd}) => {
  const fields = {birthDate: true, gender: true, phoneNumber: true}
  const genders = [{label: 'Non-Binary', value: 'nonBinary'}]
  // Set before the page first opens, so that the app starts with these optional screens and
  // fields.
  await backEnd.control('PUT', '/test/config', {
    settings: {onboarding: {optional_screen_display: true, optional_field_display: fields, gender_options: genders}},
  })
  await enterName(page, 'ada@example.com', 'Ada')
  await field(page, 'Password Input').fill('Listen-1234')
  await button(page, 'Create Account').click()

  await button(page, 'Date of Birth').click()
  const dialog = page.getByRole('dialog', {name: 'Select date'})
  await dialog.getByLabel('Date').fill('1990-05-03')
  await dialog.getByRole('button', {name: 'OK'}).click()
  await text(page, 'May 3, 1990').waitFor()
  await button(page, 'Gender').click()
  await page.getByRole('radio', {name: 'Non-Binary'}).click()
  await button(page, 'Country, United States, +1').click()
  // Typed without the accent and in lower case, and must still find "Côte d’Ivoire".
  await page.getByLabel('Search for a country').fill('cote')
  await page.getByRole('button', {name: 'Côte d’Ivoire (+225)'}).click()
  // Spaces and the hyphen are dropped but the leading zero stays: +225 and 0712345678 are saved as
  // +2250712345678.
  await field(page, 'Phone Number').fill('07 12-34 56 78') // the format of autofill

  // A stale response does not navigate after the user has skipped the step and come back.
  await backEnd.fault({match: 'userpool.UpdateUserAttributes', mode: 'delay', ms: 2000})
  await button(page, 'Next').click()
  await button(page, 'Skip').click()
  await text(page, 'Pick some shows').waitFor()
  await button(page, 'Back').click()
  await button(page, 'Next').waitFor() // reads "In Progress" until the response has arrived

  // The list of shows fails with status 500 first, so the step has to recover through its Try
  // Again button.
  await backEnd.fault({match: '/rest/popular/series', mode: 'status', status: 500})
  await button(page, 'Next').click()
  await button(page, 'Try Again').click()
  const show = page.getByRole('checkbox', {name: 'Every Weekday'})
  const checkmark = show.locator('[fill="#F3A949"]')
  // No checkmark may exist yet, or the wait after the click would succeed without a selection.
  expect(await checkmark.count()).toBe(0)
  await show.click()
  await checkmark.waitFor()
  await button(page, 'Done').click()
  await tab(page, 'Home').waitFor()
  // Polled, because Home can appear before the last of the changes has been saved.
  await expect
    .poll(() => backEnd.user('ada@example.com'))
    .toMatchObject({
      attributes: {birthdate: '1990-05-03', gender: 'nonBinary', phone_number: '+2250712345678'},
      favorite: [{seriesID: '1009'}],
    })
  await button(page, 'App Settings').click()
  await text(page, 'My Account').click()
  await text(page, 'Date Of Birth: 1990-05-03').waitFor()
  await text(page, 'Gender: Non-Binary').waitFor()
})
