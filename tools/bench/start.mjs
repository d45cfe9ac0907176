// From opening the page to the first screen that can be used: time, scripts and memory.
import {timeOpenings} from './openings.mjs'
import {row} from './report.mjs'

// By then everything has arrived that a screen loads by itself.
const SETTLED_MS = 5000

const SHOWS = Array.from({length: 30}, (_, index) => String(1001 + index))
const HEARD = 5000

/** Somebody who follows every show and has heard thousands of episodes, of which every tenth is still to be finished. */
const faithful = {
  follows: SHOWS,
  history: Array.from({length: HEARD}, (_, index) => ({
    episodeID: `${SHOWS[index % SHOWS.length]}${String(1 + Math.floor(index / SHOWS.length)).padStart(3, '0')}`,
    percentageCompleted: index % 10 === 0 ? 50 : 100,
  })),
}

/** What the page has sent for and holds once this text stands there. Neither changes from one opening to the next. */
async function weigh(context, address, text) {
  const page = await context.newPage()
  await page.addInitScript(wanted => {
    const look = () => {
      if (![...document.querySelectorAll('[dir]')].some(element => element.textContent === wanted && element.checkVisibility()))
        return requestAnimationFrame(look)
      const scripts = performance.getEntriesByType('resource').filter(({name}) => /\.js(\?|$)/.test(name))
      window.scripts = scripts.reduce((sum, {decodedBodySize}) => sum + decodedBodySize, 0) / 1024
    }
    requestAnimationFrame(look)
  }, text)
  await page.goto(address)
  const scripts = await (await page.waitForFunction(() => window.scripts)).jsonValue()
  await page.waitForTimeout(SETTLED_MS)
  const session = await context.newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const {usedSize} = await session.send('Runtime.getHeapUsage')
  await page.close()
  return {scripts, memory: usedSize / 1024 / 1024}
}

export async function measure({browser, backEnd, home, openDevice, openSignedIn, servePages, hostRules}) {
  const bare = {path: '/bare/', text: 'Row 1'}
  const states = [
    {name: 'signed out', text: "Let's Go!"},
    {name: "Home's tabs", text: 'My Library', prepare: openSignedIn},
    {name: `${HEARD} heard`, text: 'My Library', prepare: openSignedIn, listener: faithful},
  ]
  let former
  for (const {name, text, prepare, listener} of states) {
    if (listener) await backEnd.changeUser('free@example.com', listener)
    const times = await timeOpenings({paths: [bare.path, '/'], texts: [bare.text, text], home, servePages, hostRules, backEnd, prepare})
    const {context, page} = await openDevice(browser)
    await prepare?.(page)
    const beside = await weigh(context, new URL(bare.path, home).href, bare.text)
    const ours = await weigh(context, home, text)
    await context.close()
    row(`first usable screen, ${name}`, 'ms', times['/'], {beside: times[bare.path], ratio: 1.5})
    row(`scripts sent before it, ${name}`, 'KB', ours.scripts, {beside: beside.scripts, ratio: 2.2})
    const goal = listener ? {beside: former, name: 'a new listener', more: 10} : {beside: beside.memory, ratio: 3}
    row(`memory after it, ${name}`, 'MB', ours.memory, goal)
    former = ours.memory
  }
  await backEnd.reset()
}
