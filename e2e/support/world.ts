import {type Browser, type BrowserContext, chromium, type Page} from 'playwright-core'
import {type BackEnd, startBackEnd} from './backEnd'
import {servePages} from './pages'

export type World = {browser: Browser; backEnd: BackEnd}
export type Device = {context: BrowserContext; page: Page}
export type Screen = {width?: number; height?: number}

export const home = 'http://localhost:8081/'

/** Lets a browser believe in the built-in addresses and find these ports behind them. */
export const hostRules = (pages: number, backEnd: number) =>
  `--host-resolver-rules=MAP localhost:8081 127.0.0.1:${pages}, MAP localhost:4000 127.0.0.1:${backEnd}, MAP 127.0.0.1:4000 127.0.0.1:${backEnd}`

/** A back end, the built pages and a browser. */
export async function createWorld(own: Promise<BackEnd> = startBackEnd()): Promise<World> {
  const [pages, backEnd] = await Promise.all([servePages(), own])
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: [hostRules(pages, backEnd.port), '--autoplay-policy=no-user-gesture-required', '--disable-background-networking'],
  })
  return {browser, backEnd}
}

/** Another phone: a browser without memory. */
export async function openDevice(browser: Browser, {width = 390, height = 844}: Screen = {}): Promise<Device> {
  const context = await browser.newContext({viewport: {width, height}, locale: 'en-US', timezoneId: 'Europe/Berlin'})
  context.setDefaultTimeout(15_000)
  return {context, page: await context.newPage()}
}
