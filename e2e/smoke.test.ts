/*
 * Opens the start address and waits until it shows "Brimola".
 */
import {expect} from 'vitest'
import {home, journey} from './support/journey'

journey('x', async ({page}) => {
  await page.goto(home)
  await page.getByText('Brimola').waitFor()
  expect(1).toBe(1)
})
