// From a tap on play to sound, and what an episode of 45 minutes costs, beside a bare media element on the same file.
import {median, row} from './report.mjs'

const TAPS = 7
// They follow the episode that waits in the mini player of free@example.com.
export const [EPISODE, ID] = ['Mrs Oduya’s Umbrella', '1001012']
export const LONG = {durationPlus: 2700, duration: 2710}
const FASTEST = 16
const CPU_LOOKS = 11

/** Keeps the moment of the last tap and of the first sound after it, and counts the timers that are still to come. */
export const watch = () => {
  document.addEventListener('pointerdown', () => Object.assign(window, {tapped: performance.now(), sounded: undefined}), true)
  document.addEventListener('playing', () => (window.sounded ??= performance.now()), true)
  const open = new Set()
  window.openTimers = open
  for (const [kind, repeats] of [
    ['Timeout', false],
    ['Interval', true],
  ]) {
    const [set, clear] = [window[`set${kind}`], window[`clear${kind}`]]
    window[`set${kind}`] = (run, ...rest) => {
      const id = set(
        (...values) => {
          if (!repeats) open.delete(id)
          run(...values)
        },
        ...rest,
      )
      open.add(id)
      return id
    }
    window[`clear${kind}`] = id => {
      open.delete(id)
      clear(id)
    }
  }
}

/** What the play button of an episode in the player's list does, once it sounds. */
export async function play(page, home) {
  await page.goto(home)
  await page.getByTestId('miniplayer-title').locator('visible=true').click()
  const button = page.getByRole('button', {name: `Play ${EPISODE}`, exact: true})
  await button.waitFor()
  await page.waitForTimeout(1000) // the sheet has arrived
  await button.click()
  return (await page.waitForFunction(() => window.sounded && window.sounded - window.tapped)).jsonValue()
}

const playBare = (page, address) =>
  page.evaluate(async source => {
    const started = performance.now()
    const element = document.body.appendChild(document.createElement('video'))
    element.src = source
    await Promise.all([new Promise(resolve => element.addEventListener('playing', resolve)), element.play()])
    return performance.now() - started
  }, address)

/** The share of one core that the whole browser takes, in percent: the middle of several looks, as a stream arrives in bursts. */
export async function load(browser) {
  const session = await browser.newBrowserCDPSession()
  const used = async () => (await session.send('SystemInfo.getProcessInfo')).processInfo.reduce((sum, {cpuTime}) => sum + cpuTime, 0)
  const shares = []
  for (let look = 0; look < CPU_LOOKS; look++) {
    const before = await used()
    await new Promise(resolve => setTimeout(resolve, 3000))
    shares.push(((await used()) - before) * (100 / 3))
  }
  return median(shares)
}

async function heap(page) {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  return (await session.send('Runtime.getHeapUsage')).usedSize / 1024 / 1024
}

/** Short ones come and go: the fewest of several looks. */
const timers = page =>
  page.evaluate(async () => {
    let fewest = window.openTimers.size
    for (let look = 0; look < 20; look++) {
      await new Promise(resolve => requestAnimationFrame(resolve))
      fewest = Math.min(fewest, window.openTimers.size)
    }
    return fewest
  })

/** How many elements of the page change within five seconds. */
export const redrawn = page =>
  page.evaluate(async () => {
    const changed = new Set()
    const observer = new MutationObserver(mutations => {
      for (const {target} of mutations) changed.add(target instanceof Element ? target : target.parentElement)
    })
    observer.observe(document.body, {subtree: true, childList: true, characterData: true, attributes: true})
    await new Promise(resolve => setTimeout(resolve, 5000))
    return changed.size
  })

const second = page => page.evaluate(() => document.querySelector('video').currentTime)
const until = async (page, wanted) => {
  while ((await second(page)) < wanted) await page.waitForTimeout(500)
}

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id: ID, fields: LONG}})
  const {context, page} = await openDevice(browser)
  await page.addInitScript(watch)
  await openSignedIn(page)

  const taps = []
  for (let tap = 0; tap < TAPS; tap++) taps.push(await play(page, home))
  const address = await page.evaluate(() => document.querySelector('video').currentSrc)
  const ours = await load(browser)
  const changed = await redrawn(page)
  const bare = await (await openDevice(browser)).context.newPage()
  await page.goto('about:blank')
  const bareTaps = []
  for (let tap = 0; tap < TAPS; tap++) {
    await bare.goto(`${home}bare/`)
    bareTaps.push(await playBare(bare, address))
  }
  row('from a tap on play to sound', 'ms', median(taps), {beside: median(bareTaps), more: 70})
  row('CPU while playing', '%', ours, {beside: await load(browser), more: 3})
  row('elements redrawn in 5 seconds of playing', '', changed, {most: 10})
  await bare.context().close()

  await play(page, home)
  await page.evaluate(rate => Object.assign(document.querySelector('video'), {playbackRate: rate}), FASTEST)
  await until(page, 300)
  const [heapBefore, timersBefore] = [await heap(page), await timers(page)]
  await until(page, 2600)
  row('memory after 43 minutes', 'MB', await heap(page), {beside: heapBefore, name: 'after 5 minutes', ratio: 1.05})
  row('timers after 43 minutes', '', await timers(page), {beside: timersBefore, name: 'after 5 minutes', more: 0})
  await context.close()
  await backEnd.reset()
}
