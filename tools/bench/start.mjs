// Measures the time, scripts and memory until the first screen is usable.
import {timeOpenings} from './openings.mjs'
import {row} from './report.mjs'

// By then a screen has loaded all of its content.
const SETTLED_MS = 5000

const SHOWS = Array.from({length: 30}, (_, index) => String(1001 + index))
const HEARD = 5000

/** A user who follows every show and has thousands of history entries, one in ten of them unfinished. */
const heavyUser = {
  follows: SHOWS,
  history: Array.from({length: HEARD}, (_, index) => ({
    episodeID: `${SHOWS[index % SHOWS.length]}${String(1 + Math.floor(index / SHOWS.length)).padStart(3, '0')}`,
    percentageCompleted: index % 10 === 0 ? 50 : 100,
  })),
}

/** Returns the size of the scripts loaded until this text is visible, and the memory in use afterwards. Both are the same each time. */
async function measureSize(context, address, text) {
  const page = await context.newPage()
  await page.addInitScript(wanted => {
    const poll = () => {
      if (![...document.querySelectorAll('[dir]')].some(element => element.textContent === wanted && element.checkVisibility()))
        return requestAnimationFrame(poll)
      const scripts = performance.getEntriesByType('resource').filter(({name}) => /\.js(\?|$)/.test(name))
      window.scripts = scripts.reduce((sum, {decodedBodySize}) => sum + decodedBodySize, 0) / 1024
    }
    requestAnimationFrame(poll)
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
    {name: `${HEARD} heard`, text: 'My Library', prepare: openSignedIn, user: heavyUser},
  ]
  let former
  for (const {name, text, prepare, user} of states) {
    if (user) await backEnd.changeUser('free@example.com', user)
    const times = await timeOpenings({paths: [bare.path, '/'], texts: [bare.text, text], home, servePages, hostRules, backEnd, prepare})
    const {context, page} = await openDevice(browser)
    await prepare?.(page)
    const beside = await measureSize(context, new URL(bare.path, home).href, bare.text)
    const ours = await measureSize(context, home, text)
    await context.close()
    row(`first usable screen, ${name}`, 'ms', times['/'], {beside: times[bare.path], ratio: 1.5})
    row(`scripts sent before it, ${name}`, 'KB', ours.scripts, {beside: beside.scripts, ratio: 2.2})
    const goal = user ? {beside: former, name: 'a new user', more: 10} : {beside: beside.memory, ratio: 3}
    row(`memory after it, ${name}`, 'MB', ours.memory, goal)
    former = ours.memory
  }
  await backEnd.reset()
}
