import type {Page} from 'playwright-core'

// Only the services become unreachable, not the application itself, which is installed on a phone.
const SERVICES = /localhost:4000/
const OFFLINE_KEY = 'has no network'

/** Runs in the page. Changes what the browser reports; requests still succeed. */
export const setOnline = (isOnline: boolean) => {
  Object.defineProperty(navigator, 'onLine', {value: isOnline, configurable: true})
  window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'))
}

/** Goes offline, and stays offline after a reload. */
export async function loseNetwork(page: Page) {
  await page.context().route(SERVICES, route => route.abort('internetdisconnected'))
  await page.addInitScript(mark => {
    if (sessionStorage.getItem(mark)) Object.defineProperty(navigator, 'onLine', {value: false, configurable: true})
  }, OFFLINE_KEY)
  await page.evaluate(mark => sessionStorage.setItem(mark, 'yes'), OFFLINE_KEY)
  await page.evaluate(setOnline, false)
}

export async function findNetwork(page: Page) {
  await page.context().unroute(SERVICES)
  await page.evaluate(mark => sessionStorage.removeItem(mark), OFFLINE_KEY)
  await page.evaluate(setOnline, true)
}

/** Simulates a captive portal, which responds to all requests with its own log-in page. */
export const meetLogInPage = (page: Page) =>
  page.context().route(SERVICES, route =>
    route.fulfill({
      contentType: 'text/html',
      headers: {'access-control-allow-origin': '*', 'access-control-allow-headers': '*'},
      body: '<h1>Welcome to our Wi-Fi</h1>',
    }),
  )

export const leaveLogInPage = (page: Page) => page.context().unroute(SERVICES)
