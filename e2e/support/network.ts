import type {Page} from 'playwright-core'

// The application itself is on the phone: only its services are out of reach, also for the pages that start meanwhile.
const SERVICES = /localhost:4000/
const MARK = 'has no network'

const report = (isOnline: boolean) => {
  Object.defineProperty(navigator, 'onLine', {value: isOnline, configurable: true})
  window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'))
}

/** Takes the network from a phone, which notices. */
export async function loseNetwork(page: Page) {
  await page.context().route(SERVICES, route => route.abort('internetdisconnected'))
  await page.addInitScript(mark => {
    if (sessionStorage.getItem(mark)) Object.defineProperty(navigator, 'onLine', {value: false, configurable: true})
  }, MARK)
  await page.evaluate(mark => sessionStorage.setItem(mark, 'yes'), MARK)
  await page.evaluate(report, false)
}

export async function findNetwork(page: Page) {
  await page.context().unroute(SERVICES)
  await page.evaluate(mark => sessionStorage.removeItem(mark), MARK)
  await page.evaluate(report, true)
}

/** A hotel's network answers for every server with its own page until the guest has logged in. */
export const meetLogInPage = (page: Page) =>
  page.context().route(SERVICES, route =>
    route.fulfill({
      contentType: 'text/html',
      headers: {'access-control-allow-origin': '*', 'access-control-allow-headers': '*'},
      body: '<h1>Welcome to our Wi-Fi</h1>',
    }),
  )

export const leaveLogInPage = (page: Page) => page.context().unroute(SERVICES)
