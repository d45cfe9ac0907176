import {expect} from 'vitest'
import {carOf} from './support/car'
import {pressDevice, setDevice, withDevices} from './support/devicePanel'
import {journey} from './support/journey'
import {dragTo, mini, OPENING, pause, play, raisePlayer, SECOND} from './support/player'
import {button, openSignedIn, signIn, tab, text} from './support/signIn'

journey('in kids mode the player, the car and the library have only children’s shows, and the previous episode returns afterwards', async ({page, backEnd}) => {
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  await page.goto(`${withDevices}&os=ios`)
  await signIn(page, 'plus@example.com')
  await pressDevice(page, 'carplay', 'connect')
  const car = carOf(page, 'carplay')
  await car.shows('Popular Right Now')
  for (const row of ['My Shows', 'The Long Ferry']) await car.press(row)
  await mini(page).getByText('The Bakery, 2:40').waitFor()
  await button(page, 'Play/Pause').click()
  await tab(page, 'My Library').click()
  await button(page, /^The Long Ferry/).click()
  await page.getByTestId('show-title').locator('visible=true').waitFor()
  await tab(page, 'Search').click()
  const collection = page.getByTestId('collection-tile-0')
  await collection.waitFor()
  await tab(page, 'Home').click()

  await button(page, 'Kids Home').click()
  await collection.waitFor({state: 'detached'})
  await mini(page).waitFor({state: 'hidden'})
  await expect.poll(() => page.evaluate(() => document.querySelector('video')?.paused)).toBe(true)
  await car.shows('For Small Ears')
  expect(await car.rows()).not.toContain('Popular Right Now')
  await car.press('My Shows')
  await expect.poll(car.rows).toEqual(['Home', 'My Shows', 'Downloads', 'My Shows', 'Button the Whale'])
  await tab(page, 'My Library').click()
  await button(page, /^Button the Whale/).waitFor()
  await tab(page, 'Home').click()

  // A playlist that also has episodes for adults lists only those for children.
  await page.getByText('Otter and Owl', {exact: true}).locator('visible=true').first().click()
  await text(page, 'Playlists').click()
  await page.getByText('Part 1 of 2').waitFor()
  const episodes = page.getByTestId('episode-title').locator('visible=true')
  await expect.poll(() => episodes.allInnerTexts()).toEqual(['A Hat for the Moon', 'The Bridge Made of Yes'])
  await button(page, /^Play remaining/)
    .first()
    .click()
  await pause(page).click()
  await button(page, 'Hide player button').click()
  await page.getByTestId('show-go-back').click()
  await button(page, 'All Content Home').click()
  await mini(page).getByText('The Bakery, 2:40').waitFor()
})

journey(
  'an episode that is casting when kids mode starts plays to its end, but nothing follows it, and the phone then offers a children’s episode',
  async ({page, backEnd}) => {
    await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
    await page.goto(withDevices)
    await signIn(page)
    const cast = async () => {
      await button(page, 'Cast Audio').click()
      await page.getByRole('button', {name: 'Living Room', exact: true}).click()
      await button(page, 'Google Cast Active').waitFor()
    }
    await raisePlayer(page)
    const nextShow = page.getByText(/^Next from: /)
    await nextShow.waitFor()
    await cast()
    await button(page, 'Hide player button').click()

    await button(page, 'Kids Home').click()
    await nextShow.waitFor({state: 'detached'})
    await mini(page).getByText(OPENING).waitFor()
    await pressDevice(page, 'cast', 'disconnect')
    await mini(page).getByText('The Hour in the Middle').waitFor()

    // Collections are not for children, so a link to one ends kids mode.
    await setDevice(page, 'links', {address: 'brimola://collection/3001'})
    await pressDevice(page, 'links', 'system')
    await text(page, 'Top 40 Episodes').waitFor()
    await mini(page).getByText(OPENING).waitFor()

    // The phone also offers one if the receiver has reached the end.
    await raisePlayer(page)
    await cast()
    await play(page).click()
    await pause(page).waitFor()
    await dragTo(page, 0.9)
    await button(page, 'Hide player button').click()
    await tab(page, 'Home').click()
    await button(page, 'Kids Home').click()
    await mini(page).waitFor({state: 'hidden'})
    await pressDevice(page, 'cast', 'disconnect')
    await mini(page).getByText('The Hour in the Middle').waitFor()
    await button(page, 'All Content Home').click()
    await mini(page).getByText(SECOND).waitFor()
  },
)

journey('after kids mode an arrow shows again that there are more home pages', async ({device, backEnd}) => {
  const {page} = await device({width: 320, height: 568})
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true})
  await openSignedIn(page)
  const arrow = page.getByTestId('tab-more-options')
  await arrow.waitFor()
  await page.getByTestId('wordmark-picker').hover()
  await page.mouse.wheel(300, 0)
  await arrow.waitFor({state: 'detached'})
  await button(page, 'Kids Home').click()
  await text(page, 'For Small Ears').waitFor()
  await button(page, 'All Content Home').click()
  await arrow.waitFor()
})
