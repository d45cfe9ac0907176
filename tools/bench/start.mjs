// From opening the page to the first screen that can be used.
import {median, row} from './report.mjs'

const OPENINGS = 9

/** Opens the page anew in this phone: time, scripts and memory once this text stands there and would take a tap. */
async function open(context, address, text) {
  const page = await context.newPage()
  await page.addInitScript(wanted => {
    const takesTaps = element => {
      const {left, top, width, height} = element.getBoundingClientRect()
      const hit = document.elementFromPoint(left + width / 2, top + height / 2)
      return hit !== null && (hit.contains(element) || element.contains(hit))
    }
    const look = () => {
      const found = [...document.querySelectorAll('[dir]')].some(
        element => element.textContent === wanted && element.checkVisibility({opacityProperty: true}) && takesTaps(element),
      )
      if (!found) return requestAnimationFrame(look)
      const scripts = performance.getEntriesByType('resource').filter(({name}) => /\.js(\?|$)/.test(name))
      window.opened = {ms: performance.now(), kb: scripts.reduce((sum, {decodedBodySize}) => sum + decodedBodySize, 0) / 1024}
    }
    requestAnimationFrame(look)
  }, text)
  await page.goto(address)
  const opened = await (await page.waitForFunction(() => window.opened)).jsonValue()
  await page.waitForTimeout(1000)
  const session = await context.newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const {usedSize} = await session.send('Runtime.getHeapUsage')
  await page.close()
  return {...opened, mb: usedSize / 1024 / 1024}
}

export async function measure({browser, home, openDevice, openSignedIn}) {
  const signedIn = await openDevice(browser)
  await openSignedIn(signedIn.page)
  const pages = [
    {context: (await openDevice(browser)).context, address: `${home}bare/`, text: 'Row 1'},
    {context: (await openDevice(browser)).context, address: home, text: "Let's Go!"},
    {context: signedIn.context, address: home, text: 'My Library'},
  ]
  // In turns, so that a busy machine troubles each of them alike. The first round only warms the browser up.
  const openings = pages.map(() => [])
  for (let round = 0; round <= OPENINGS; round++) {
    for (const [index, {context, address, text}] of pages.entries()) {
      const opening = await open(context, address, text)
      if (round > 0) openings[index].push(opening)
    }
  }
  const [bare, welcome, tabs] = openings.map(each => key => median(each.map(opening => opening[key])))
  for (const [name, ours] of [
    ['signed out', welcome],
    ["Home's tabs", tabs],
  ]) {
    row(`first usable screen, ${name}`, 'ms', ours('ms'), {beside: bare('ms'), ratio: 2})
    row(`scripts sent before it, ${name}`, 'KB', ours('kb'), {beside: bare('kb'), ratio: 2})
    row(`memory after it, ${name}`, 'MB', ours('mb'), {beside: bare('mb'), ratio: 2})
  }
  await Promise.all(pages.map(({context}) => context.close()))
}
