// Monkey testing: presses random elements and reports errors. npm run wander -- [presses] [seed]. A seed reproduces the same sequence.
import {freshPages} from './bundles.mjs'
import {chromium, exitWithError, folder, install, loadSettings} from './steps.mjs'

const [presses = 2000, seed = Date.now() % 100_000] = process.argv.slice(2).map(Number)
const PHONES = 4
const TIMEOUT_MS = 10_000
/**
 * Expected errors: wrong passwords, a lost cast receiver, a download deleted during playback, a user without a year in review, and a row of the home
 * page whose collection does not exist.
 */
const EXPECTED_ERRORS = /\/userpool|blob:.*FILE_NOT_FOUND|Chromecast Error|\/getEOYStats: .* 400|Collection missing answered|Dynamic Content Row|\/missing\b/
/** The number of presses on signed-out screens before the script signs in. */
const MAX_SIGNED_OUT = 60

await install()
loadSettings()
process.env.CHROMIUM = await chromium()
if (!(await freshPages())) exitWithError('The application does not build.')

const {tsImport} = await import('tsx/esm/api')
const load = name => tsImport(`../e2e/support/${name}.ts`, import.meta.url)
const [{createWorld, openDevice}, {signIn}, {pressDevice, setDevice, withDevices}, {findNetwork, loseNetwork}] = await Promise.all(
  ['world', 'signIn', 'devicePanel', 'network'].map(load),
)

/** A seeded random number generator. */
const randomFrom = start => {
  let state = start
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

const LINKS = [
  '/shows/otter-and-owl',
  '/series/1002',
  '/season/1001-2',
  '/episodes/1001003',
  '/player/1002005',
  '/search/ferry',
  '/collection/3001',
  '/my-library/downloads',
  '/stats',
  '/home/home-kids',
  '/create-account',
  '/shows/gone',
  '/',
]

/** Runs in the page. Returns the position and name of each element that can be pressed. */
const findTargets = () =>
  [...document.querySelectorAll('button, a, input, [role], [tabindex="0"]')].flatMap(element => {
    if (element.closest('[inert], [aria-hidden="true"]') || getComputedStyle(element).cursor !== 'pointer') return []
    const {left, top, width, height} = element.getBoundingClientRect()
    const x = left + width / 2
    const y = top + height / 2
    if (width < 4 || height < 4 || x < 0 || y < 0 || x > innerWidth || y > innerHeight) return []
    const hit = document.elementFromPoint(x, y)
    if (!hit || !(element.contains(hit) || hit.contains(element))) return []
    return {x, y, name: (element.getAttribute('aria-label') || element.textContent || element.getAttribute('data-testid') || element.tagName).slice(0, 50)}
  })

/** Runs in the page. Presses a random row on the car's screen and returns its text. */
const pressCarRow = ([name, random]) => {
  const rows = (window.devices[name]?.controls() ?? []).flatMap(({lines = []}) => lines).filter(({press}) => press)
  const row = rows[Math.floor(random * rows.length)]
  row?.press()
  return row?.text ?? 'nothing in the car'
}

/** Enables optional features, so that they are tested too. */
const enableFeatures = async backEnd => {
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true, use_new_listening_stats_screen: true})
  await backEnd.control('PUT', '/test/flags', {flags: ['android_auto', 'autoplay-hero', 'hero-update-v2'].map(id => ({id, enabled: true}))})
}

async function wander(world, phone) {
  const random = randomFrom(seed + phone)
  const pick = list => list[Math.floor(random() * list.length)]
  const [os, car] = phone % 2 ? ['ios', 'carplay'] : ['android', 'auto']
  let email = 'free@example.com'
  const {context, page} = await openDevice(world.browser)
  const trail = []
  const found = []
  let isOnline = true
  let lastCut = 0
  let signedOutPresses = MAX_SIGNED_OUT
  const report = what => {
    if (found.some(({sort}) => sort === what.slice(0, 60))) return
    found.push({sort: what.slice(0, 60), what, trail: trail.slice(-12)})
    void page.screenshot({path: `${folder('wander')}/${seed}-${phone}-${found.length}.png`}).catch(() => undefined)
  }
  context.on('page', opened => opened !== page && void opened.close()) // an external link
  page.on('pageerror', failure => report(`uncaught: ${failure.stack}`))
  page.on('console', message => {
    // The message of a failed request lacks its URL.
    const text = message.text().replace(/^Failed to load resource/, `$& ${message.location().url}`)
    const isCut = !isOnline || Date.now() - lastCut < TIMEOUT_MS
    if (message.type() === 'error' && !isCut && !EXPECTED_ERRORS.test(text)) report(`console: ${text}`)
  })

  const devices = {
    back: () => pressDevice(page, 'phone', 'back'),
    turn: () => pressDevice(page, 'phone', pick(['portrait', 'landscape-left', 'landscape-right'])),
    leave: async () => {
      await pressDevice(page, 'phone', 'background')
      await pressDevice(page, 'phone', 'active')
    },
    lockScreen: () => pressDevice(page, 'player', pick(['play', 'pause', 'skip-forward', 'skip-back'])),
    link: () => {
      const path = pick(LINKS)
      trail.push(path)
      return page.evaluate(address => {
        const {links} = window.devices
        links.set({address})
        links
          .controls()
          .find(({word}) => word === 'system')
          .press()
      }, `brimola:/${path}`)
    },
    receiver: () => pressDevice(page, 'cast', pick(['connect', 'disconnect', 'drop', 'finish'])),
    car: () => pressDevice(page, car, pick(['connect', 'disconnect'])),
    carRow: async () => trail.push(await page.evaluate(pressCarRow, [car, random()])),
    tier: () => world.backEnd.changeUser(email, {entitlement: pick(['free', 'brimolaPlus'])}),
    network: async () => {
      const wasOnline = isOnline
      isOnline = false
      // Changing the routes fails while another page is closing.
      while (context.pages().length > 1) await page.waitForTimeout(50)
      await (wasOnline ? loseNetwork(page) : findNetwork(page))
      isOnline = !wasOnline
      lastCut = Date.now()
    },
    slowPictures: () => world.backEnd.fault({match: '/brimola/image/', mode: 'delay', ms: 3000, times: 50}),
    restart: () => page.reload(),
  }

  await page.goto(`${withDevices}&os=${os}`)
  for (let press = 0; press < presses / PHONES; press++) {
    try {
      let targets = await page.evaluate(findTargets)
      for (const from = Date.now(); !targets.length && Date.now() - from < TIMEOUT_MS; targets = await page.evaluate(findTargets))
        await page.waitForTimeout(250)
      const shown = await page.evaluate(() => document.body.textContent)
      if (shown.includes('Oops!')) report(`Oops! ${shown.slice(0, 200)}`)
      if (!targets.length) {
        report(`nothing to press: ${shown.slice(0, 200)}`)
        await page.reload()
        continue
      }
      const tabs = await page.evaluate(() => document.querySelectorAll('[data-testid=tab-home]').length)
      if (tabs > 1) report('there are two tab bars')
      signedOutPresses = tabs ? 0 : signedOutPresses + 1
      if (signedOutPresses > MAX_SIGNED_OUT && isOnline) {
        trail.push('signs in')
        await page.goto(`${withDevices}&os=${os}`)
        await world.backEnd.reset()
        await enableFeatures(world.backEnd)
        email = pick(['free@example.com', 'plus@example.com'])
        await signIn(page, email)
        signedOutPresses = 0
        continue
      }
      if (random() < 0.06) {
        const device = pick(Object.keys(devices))
        trail.push(device)
        await devices[device]()
      } else {
        const target = pick(targets)
        trail.push(target.name)
        await page.mouse.click(target.x, target.y)
        if (await page.evaluate(() => document.activeElement?.matches('input'))) await page.keyboard.type(pick(['fe', 'the ferry', 'x@y.z', '12345678 9']))
      }
      await page.waitForTimeout(random() * 120)
    } catch (failure) {
      report(`the script: ${failure.message}`)
      await page.goto(`${withDevices}&os=${os}`)
    }
  }
  await setDevice(page, 'phone', {turned: 'portrait'}).catch(() => undefined)
  await context.close()
  return found
}

console.log(`${presses} presses on ${PHONES} phones, seed ${seed}`)
// Each phone has its own back end, so that they don't change each other's accounts.
const worlds = await Promise.all(Array.from({length: PHONES}, createWorld))
const found = (await Promise.all(worlds.map(wander))).flat()
for (const {what, trail} of found) console.log(`\n${what}\n  after: ${trail.join(' > ')}`)
console.log(`\n${found.length} findings`)
await Promise.all(worlds.map(({browser}) => browser.close()))
process.exit(found.length ? 1 : 0)
