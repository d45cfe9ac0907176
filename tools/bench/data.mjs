// How long after their arrival the episodes of a long show can be read from the client's store.
import {median, row} from './report.mjs'

const READINGS = 7

export async function measure({browser, home, openDevice, openSignedIn}) {
  const {context, page} = await openDevice(browser)
  await openSignedIn(page)
  const times = []
  for (let reading = 0; reading < READINGS; reading++) {
    await page.goto(`${home}bare/`)
    await page.addScriptTag({url: `${home}reading/reading.js`})
    await page.evaluate(() => window.readEpisodes(0)) // Home has read from the store before a show does
    times.push(await page.evaluate(() => window.readEpisodes(100)))
  }
  row('100 episodes, from their arrival to reading', 'ms', median(times), {most: 50})
  await context.close()
}
