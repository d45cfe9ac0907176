import {type Browser, type BrowserContext, chromium, type Page} from 'playwright-core'
import {type BackEnd, startBackEnd} from './backEnd'
import {servePages} from './pages'

export type World = {browser: Browser; backEnd: BackEnd}
export type Device = {context: BrowserContext; page: Page}
export type Screen = {width?: number; height?: number}

export const home = 'http://localhost:8081/'

/** Maps the application's built-in addresses to these ports. */
export const hostRules = (pages: number, backEnd: number) =>
  `--host-resolver-rules=MAP localhost:8081 127.0.0.1:${pages}, MAP localhost:4000 127.0.0.1:${backEnd}, MAP 127.0.0.1:4000 127.0.0.1:${backEnd}`

/** Starts a back end, a server for the web pages and a browser. */
export async function createWorld(own: Promise<BackEnd> = startBackEnd()): Promise<World> {
  const [pages, backEnd] = await Promise.all([servePages(), own])
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: [hostRules(pages, backEnd.port), '--autoplay-policy=no-user-gesture-required', '--disable-background-networking'],
  })
  return {browser, backEnd}
}

/** Opens a new browser context, which has no stored data. */
export async function openDevice(browser: Browser, {width = 390, height = 844}: Screen = {}): Promise<Device> {
  const context = await browser.newContext({viewport: {width, height}, locale: 'en-US', timezoneId: 'Europe/Berlin'})
  context.setDefaultTimeout(15_000)
  return {context, page: await context.newPage()}
}
