// What an episode costs the phone while a receiver plays it, beside the phone playing it itself.
import {ID, LONG, load, play, redrawn, watch} from './player.mjs'
import {row} from './report.mjs'

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id: ID, fields: LONG}})
  const {context, page} = await openDevice(browser)
  await page.addInitScript(watch)
  await openSignedIn(page)
  await play(page, home)
  const onPhone = await load(browser)

  await page.getByRole('button', {name: 'Cast Audio', exact: true}).locator('visible=true').click()
  await page.getByRole('button', {name: 'Living Room', exact: true}).click()
  await page.waitForFunction(() => document.querySelector('video').paused)
  row('CPU while a receiver plays', '%', await load(browser), {beside: onPhone, name: 'on the phone', ratio: 1})
  row('elements redrawn in 5 seconds of casting', '', await redrawn(page), {most: 10})
  await context.close()
  await backEnd.reset()
}
