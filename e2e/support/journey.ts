import {type Browser, type BrowserContext, chromium, type Page} from 'playwright-core'
import {test as base, expect} from 'vitest'
import {type BackEnd, startBackEnd} from './backEnd'
import {servePages} from './pages'

type World = {browser: Browser; backEnd: BackEnd}
let world: Promise<World> | undefined

// A browser believes in the built-in addresses; this one finds the ports of this worker behind them.
async function createWorld(): Promise<World> {
  const [pages, backEnd] = await Promise.all([servePages(), startBackEnd()])
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: [
      `--host-resolver-rules=MAP localhost:8081 127.0.0.1:${pages}, MAP localhost:4000 127.0.0.1:${backEnd.port}, MAP 127.0.0.1:4000 127.0.0.1:${backEnd.port}`,
      '--autoplay-policy=no-user-gesture-required',
      '--disable-background-networking',
    ],
  })
  return {browser, backEnd}
}

export type Device = {context: BrowserContext; page: Page}

type Fixtures = {
  /** This worker's back end, back at the seed. */
  backEnd: BackEnd
  /** Another phone: a browser without memory, at 390 × 844 unless told otherwise. */
  device: (options?: {width?: number; height?: number}) => Promise<Device>
  /** The first phone's page, not opened yet. */
  page: Page
}

export const home = 'http://localhost:8081/'

/** A road that a listener takes: the ordinary build, a real browser, the local back end. */
export const journey = base.extend<Fixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads what a fixture needs from its pattern
  backEnd: async ({}, use) => {
    world ??= createWorld()
    const {backEnd} = await world
    await backEnd.reset()
    await use(backEnd)
  },
  device: async ({backEnd: _reset}, use) => {
    const {browser} = await (world as Promise<World>)
    const contexts: BrowserContext[] = []
    const crashes: string[] = []
    await use(async ({width = 390, height = 844} = {}) => {
      const context = await browser.newContext({viewport: {width, height}, locale: 'en-US', timezoneId: 'Europe/Berlin'})
      context.setDefaultTimeout(15_000)
      context.on('weberror', failure => crashes.push(String(failure.error().stack)))
      contexts.push(context)
      return {context, page: await context.newPage()}
    })
    await Promise.all(contexts.map(context => context.close()))
    expect(crashes, 'uncaught errors in the page').toEqual([])
  },
  page: async ({device}, use) => {
    await use((await device()).page)
  },
})
