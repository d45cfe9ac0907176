// Compares the phone's CPU load while casting with local playback.
import {countChangedElements, ID, LONG, measureCpu, play, trackPlayback} from './player.mjs'
import {row} from './report.mjs'

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id: ID, fields: LONG}})
  const {context, page} = await openDevice(browser)
  await page.addInitScript(trackPlayback)
  await openSignedIn(page)
  await play(page, home)
  const onPhone = await measureCpu(browser)

  await page.getByRole('button', {name: 'Cast Audio', exact: true}).locator('visible=true').click()
  await page.getByRole('button', {name: 'Living Room', exact: true}).click()
  await page.waitForFunction(() => document.querySelector('video').paused)
  row('CPU while a receiver plays', '%', await measureCpu(browser), {beside: onPhone, name: 'on the phone', ratio: 1})
  row('elements changed in 5 seconds of casting', '', await countChangedElements(page), {most: 10})
  await context.close()
  await backEnd.reset()
}
