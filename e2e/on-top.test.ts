import {expect} from 'vitest'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {button, signIn} from './support/signIn'

journey('the back key closes what lies on top, and the keyboard stays in it', async ({page}) => {
  await page.goto(withDevices)
  await signIn(page)
  await page.getByTestId('miniplayer-title').click()
  const player = page.getByTestId('player-screen')
  const sheet = page.getByRole('dialog', {name: 'Playback Speed'})
  const isRaised = () => player.evaluate(element => getComputedStyle(element).visibility === 'visible')

  await button(page, 'Hide player button').waitFor()
  await page.getByTestId('player-1x-button').click()
  await sheet.waitFor()
  for (let presses = 0; presses < 12; presses++) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate(() => document.activeElement?.closest('[data-testid="player-screen"]'))).toBeNull()
  }
  await pressDevice(page, 'phone', 'back')
  // Opened again before the former one has left, it stays.
  await page.getByTestId('player-1x-button').click()
  await page.waitForTimeout(1000)
  expect(await sheet.count()).toBe(1)
  await pressDevice(page, 'phone', 'back')
  await sheet.waitFor({state: 'detached'})

  await setDevice(page, 'downloads', {diskFull: true})
  await page.getByTestId('player-show-overflow-button').click()
  await page.getByTestId('download').locator('visible=true').click()
  const notice = page.getByRole('dialog', {name: 'Insufficient storage'})
  await notice.waitFor()
  await pressDevice(page, 'phone', 'back')
  await notice.waitFor({state: 'detached'})
  expect(await isRaised()).toBe(true)
  await pressDevice(page, 'phone', 'back')
  await expect.poll(isRaised).toBe(false)
})
