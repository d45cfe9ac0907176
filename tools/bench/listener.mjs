/** A phone on which a seeded listener is signed in, at Home. */
export async function signedIn({browser, home, openDevice}, address = 'free@example.com') {
  const device = await openDevice(browser)
  const {page} = device
  const button = name => page.getByRole('button', {name, exact: true}).locator('visible=true')
  await page.goto(home)
  await button("Let's Go!").click()
  await button('Sign In email').click()
  await page.getByLabel('Email Input', {exact: true}).locator('visible=true').fill(address)
  await button('Continue').click()
  await page
    .getByLabel('Password Input', {exact: true})
    .locator('visible=true')
    .fill(process.env.SEED_PASSWORD ?? 'Listen-1234')
  await button('Log In').click()
  await page.getByRole('tab', {name: 'My Library'}).waitFor()
  return device
}
