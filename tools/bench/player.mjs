// Measures the time from a tap on play to sound, and the CPU and memory of a 45-minute episode, compared to a plain <video> element.
import {median, row} from './report.mjs'

const TAPS = 7
// The next episode after the one in the mini player of free@example.com.
export const [EPISODE, ID] = ['Mrs Oduya’s Umbrella', '1001012']
export const LONG = {durationPlus: 2700, duration: 2710}
const FASTEST = 16
const CPU_SAMPLES = 11

/** Runs in the page. Records the times of the last tap and of the first sound after it, and all pending timers. */
export const trackPlayback = () => {
  document.addEventListener('pointerdown', () => Object.assign(window, {tapped: performance.now(), sounded: undefined}), true)
  document.addEventListener('playing', () => (window.sounded ??= performance.now()), true)
  const pending = new Set()
  window.openTimers = pending
  for (const [kind, repeats] of [
    ['Timeout', false],
    ['Interval', true],
  ]) {
    const [set, clear] = [window[`set${kind}`], window[`clear${kind}`]]
    window[`set${kind}`] = (run, ...rest) => {
      const id = set(
        (...values) => {
          if (!repeats) pending.delete(id)
          run(...values)
        },
        ...rest,
      )
      pending.add(id)
      return id
    }
    window[`clear${kind}`] = id => {
      pending.delete(id)
      clear(id)
    }
  }
}

/** Plays the episode from the player's list. Returns the milliseconds from the tap to sound. */
export async function play(page, home) {
  await page.goto(home)
  await page.getByTestId('miniplayer-title').locator('visible=true').click()
  const button = page.getByRole('button', {name: `Play ${EPISODE}`, exact: true})
  await button.waitFor()
  await page.waitForTimeout(1000) // until the sheet's animation has ended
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

/** The CPU load of the whole browser, in percent of one core. The median of several samples, because a stream arrives in bursts. */
export async function measureCpu(browser) {
  const session = await browser.newBrowserCDPSession()
  const totalCpuTime = async () => (await session.send('SystemInfo.getProcessInfo')).processInfo.reduce((sum, {cpuTime}) => sum + cpuTime, 0)
  const shares = []
  for (let sample = 0; sample < CPU_SAMPLES; sample++) {
    const before = await totalCpuTime()
    await new Promise(resolve => setTimeout(resolve, 3000))
    shares.push(((await totalCpuTime()) - before) * (100 / 3))
  }
  return median(shares)
}

async function heapSize(page) {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  return (await session.send('Runtime.getHeapUsage')).usedSize / 1024 / 1024
}

/** The number of pending timers. The minimum of several samples, to ignore short-lived ones. */
const countTimers = page =>
  page.evaluate(async () => {
    let fewest = window.openTimers.size
    for (let sample = 0; sample < 20; sample++) {
      await new Promise(resolve => requestAnimationFrame(resolve))
      fewest = Math.min(fewest, window.openTimers.size)
    }
    return fewest
  })

/** The number of elements that change within five seconds. */
export const countChangedElements = page =>
  page.evaluate(async () => {
    const changed = new Set()
    const observer = new MutationObserver(mutations => {
      for (const {target} of mutations) changed.add(target instanceof Element ? target : target.parentElement)
    })
    observer.observe(document.body, {subtree: true, childList: true, characterData: true, attributes: true})
    await new Promise(resolve => setTimeout(resolve, 5000))
    return changed.size
  })

const currentTime = page => page.evaluate(() => document.querySelector('video').currentTime)
const waitForTime = async (page, time) => {
  while ((await currentTime(page)) < time) await page.waitForTimeout(500)
}

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  await backEnd.control('POST', '/test/catalogue', {patch: {type: 'episode', id: ID, fields: LONG}})
  const {context, page} = await openDevice(browser)
  await page.addInitScript(trackPlayback)
  await openSignedIn(page)

  const taps = []
  for (let tap = 0; tap < TAPS; tap++) taps.push(await play(page, home))
  const address = await page.evaluate(() => document.querySelector('video').currentSrc)
  const ours = await measureCpu(browser)
  const changed = await countChangedElements(page)
  const bare = await (await openDevice(browser)).context.newPage()
  await page.goto('about:blank')
  const bareTaps = []
  for (let tap = 0; tap < TAPS; tap++) {
    await bare.goto(`${home}bare/`)
    bareTaps.push(await playBare(bare, address))
  }
  row('from a tap on play to sound', 'ms', median(taps), {beside: median(bareTaps), more: 70})
  row('CPU while playing', '%', ours, {beside: await measureCpu(browser), more: 3})
  row('elements changed in 5 seconds of playing', '', changed, {most: 10})
  await bare.context().close()

  await play(page, home)
  await page.evaluate(rate => Object.assign(document.querySelector('video'), {playbackRate: rate}), FASTEST)
  await waitForTime(page, 300)
  const [heapBefore, timersBefore] = [await heapSize(page), await countTimers(page)]
  await waitForTime(page, 2600)
  row('memory after 43 minutes', 'MB', await heapSize(page), {beside: heapBefore, name: 'after 5 minutes', ratio: 1.05})
  row('timers after 43 minutes', '', await countTimers(page), {beside: timersBefore, name: 'after 5 minutes', more: 0})
  await context.close()
  await backEnd.reset()
}
