// The time from the response with a long show's episodes until they can be read from the GraphQL cache.
import {median, row} from './report.mjs'

const READINGS = 7

export async function measure({browser, home, openDevice, openSignedIn}) {
  const {context, page} = await openDevice(browser)
  await openSignedIn(page)
  const times = []
  for (let reading = 0; reading < READINGS; reading++) {
    await page.goto(`${home}bare/`)
    await page.addScriptTag({url: `${home}reading/reading.js`})
    await page.evaluate(() => window.readEpisodes(0)) // warms up the cache, as Home does before a show opens
    times.push(await page.evaluate(() => window.readEpisodes(100)))
  }
  row('100 episodes, from response to cache read', 'ms', median(times), {most: 50})
  await context.close()
}
