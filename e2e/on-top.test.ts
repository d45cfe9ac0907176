import type {Locator} from 'playwright-core'
import {expect} from 'vitest'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {button, signIn, text} from './support/signIn'

journey('the back key closes the topmost dialog or the player, and a dialog traps the keyboard focus', async ({page}) => {
  await page.goto(withDevices)
  await signIn(page)
  await page.getByTestId('miniplayer-title').click()
  const player = page.getByTestId('player-screen')
  const sheet = page.getByRole('dialog', {name: 'Playback Speed'})
  const isPlayerOpen = () => player.evaluate(element => getComputedStyle(element).visibility === 'visible')

  await button(page, 'Hide player button').waitFor()
  await page.getByTestId('player-1x-button').click()
  await sheet.waitFor()
  for (let presses = 0; presses < 12; presses++) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate(() => document.activeElement?.closest('[data-testid="player-screen"]'))).toBeNull()
  }
  await pressDevice(page, 'phone', 'back')
  // A sheet that is reopened while it is still closing stays open.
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
  expect(await isPlayerOpen()).toBe(true)
  await pressDevice(page, 'phone', 'back')
  await expect.poll(isPlayerOpen).toBe(false)
})

journey('the second press of a double press does not hit a control that has just appeared there', async ({device}) => {
  const {page} = await device({width: 320, height: 568})
  const pressTwice = async (control: Locator) => {
    await control.click({trial: true})
    const {x, y, width, height} = (await control.boundingBox()) ?? {x: 0, y: 0, width: 0, height: 0}
    for (const pause of [120, 600]) {
      await page.mouse.click(x + width / 2, y + height * 0.7)
      await page.waitForTimeout(pause)
    }
  }
  await page.goto(`${withDevices}&link=/shows/the-long-ferry`)
  await signIn(page)
  await page.getByTestId('episode-title').first().waitFor()
  await pressTwice(page.getByTestId('sort-button'))
  expect(await page.getByRole('radio', {checked: true}).allInnerTexts()).toEqual(['Oldest to Newest', 'All Episodes'])
  await pressTwice(button(page, 'Back button').last())
  await pressTwice(page.getByTestId('picker-dropdown').locator('visible=true'))
  await pressTwice(text(page, 'Season 1: First Sailing'))
  await text(page, 'Season 1: First Sailing').waitFor()

  await page.getByTestId('show-go-back').click()
  await button(page, 'App Settings').click()
  await text(page, 'My Account').click()
  await text(page, 'Delete Account').click()
  await pressTwice(button(page, 'Delete My Account'))
  await page.getByRole('dialog').getByRole('button', {name: 'Cancel'}).click()
})
