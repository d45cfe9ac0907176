import type {BrowserContext} from 'playwright-core'

export type Row = {what: string; unit: string; ours: number; bare?: number; goal?: string}

export const median = (values: number[]): number => [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
export const percentile = (values: number[], share: number): number => [...values].sort((a, b) => a - b)[Math.ceil(values.length * share) - 1] ?? Number.NaN

export type Opening = {ms: number; scriptKb: number; heapMb: number}

/** Opens the page anew in this phone and times it to the moment a visible text stands there. */
export async function timeOpening(context: BrowserContext, address: string, text: string): Promise<Opening> {
  const page = await context.newPage()
  await page.addInitScript(wanted => {
    const look = () => {
      const found = [...document.querySelectorAll('[dir]')].some(element => element.textContent === wanted && (element as HTMLElement).checkVisibility())
      if (!found) return requestAnimationFrame(look)
      const scripts = performance.getEntriesByType('resource').filter(entry => /\.js(\?|$)/.test(entry.name)) as PerformanceResourceTiming[]
      Object.assign(window, {opened: {ms: performance.now(), bytes: scripts.reduce((sum, {decodedBodySize}) => sum + decodedBodySize, 0)}})
    }
    requestAnimationFrame(look)
  }, text)
  await page.goto(address)
  const opened = await page.waitForFunction(() => (window as unknown as {opened?: {ms: number; bytes: number}}).opened)
  const {ms, bytes} = (await opened.jsonValue()) as {ms: number; bytes: number}
  const session = await context.newCDPSession(page)
  await page.waitForTimeout(1000)
  await session.send('HeapProfiler.collectGarbage')
  const {usedSize} = await session.send('Runtime.getHeapUsage')
  await page.close()
  return {ms, scriptKb: bytes / 1024, heapMb: usedSize / 1024 / 1024}
}

/** The middle of several openings; the first one only warms the browser up. */
export async function timeOpenings(context: BrowserContext, address: string, text: string, times = 9): Promise<Opening> {
  const openings: Opening[] = []
  for (let count = 0; count <= times; count++) openings.push(await timeOpening(context, address, text))
  const measured = openings.slice(1)
  return {
    ms: median(measured.map(({ms}) => ms)),
    scriptKb: median(measured.map(({scriptKb}) => scriptKb)),
    heapMb: median(measured.map(({heapMb}) => heapMb)),
  }
}

const number = (value: number) => (value >= 100 ? value.toFixed(0) : value.toFixed(1))

export function print(title: string, rows: Row[]) {
  console.log(`\n${title}`)
  for (const {what, unit, ours, bare, goal} of rows) {
    const beside = bare === undefined ? '' : `  bare page ${number(bare)} ${unit}  ratio ${(ours / bare).toFixed(2)}`
    console.log(`  ${what.padEnd(46)} ${number(ours).padStart(8)} ${unit}${beside}${goal ? `  (goal: ${goal})` : ''}`)
  }
}
