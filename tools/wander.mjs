// Presses the application at random and says what broke: npm run wander -- [presses] [seed]. The same seed presses in the same order.
import {freshPages} from './bundles.mjs'
import {chromium, folder, giveUp, install, loadSettings} from './steps.mjs'

const [presses = 2000, seed = Date.now() % 100_000] = process.argv.slice(2).map(Number)
const PHONES = 4
const PATIENCE_MS = 10_000
/**
 * What the wanderer itself causes: wrong passwords, a lost receiver, a download that goes while it is in the player. Then a listener without
 * a year to look back on, and a row whose collection does not exist.
 */
const KNOWN = /\/userpool|blob:.*FILE_NOT_FOUND|Chromecast Error|\/getEOYStats: .* 400|Collection missing answered|\/missing\b/
/** Presses on the signed-out screens before somebody signs in. */
const LOST = 60

await install()
loadSettings()
process.env.CHROMIUM = await chromium()
if (!(await freshPages())) giveUp('The application does not build.')

const {tsImport} = await import('tsx/esm/api')
const load = name => tsImport(`../e2e/support/${name}.ts`, import.meta.url)
const [{createWorld, openDevice}, {signIn}, {pressDevice, setDevice, withDevices}, {findNetwork, loseNetwork}] = await Promise.all(
  ['world', 'signIn', 'devicePanel', 'network'].map(load),
)

/** Numbers from 0 to 1 that a seed repeats. */
const chanceFrom = start => {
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

/** Where a finger can go: what is pressable, in view and not covered, with its name. */
const findTargets = () =>
  [...document.querySelectorAll('button, a, input, [role], [tabindex="0"]')].flatMap(element => {
    if (element.closest('[inert], [aria-hidden="true"]') || getComputedStyle(element).cursor !== 'pointer') return []
    const {left, top, width, height} = element.getBoundingClientRect()
    const x = left + width / 2
    const y = top + height / 2
    if (width < 4 || height < 4 || x < 0 || y < 0 || x > innerWidth || y > innerHeight) return []
    const met = document.elementFromPoint(x, y)
    if (!met || !(element.contains(met) || met.contains(element))) return []
    return {x, y, name: (element.getAttribute('aria-label') || element.textContent || element.getAttribute('data-testid') || element.tagName).slice(0, 50)}
  })

/** A row of the car's screen, which gives its name. */
const pressCarRow = ([name, chance]) => {
  const rows = (window.devices[name]?.controls() ?? []).flatMap(({lines = []}) => lines).filter(({press}) => press)
  const row = rows[Math.floor(chance * rows.length)]
  row?.press()
  return row?.text ?? 'nothing in the car'
}

/** What a deployment may have, so that the wanderer gets there. */
const switchOn = async backEnd => {
  await backEnd.control('PATCH', '/test/config', {app_mode_flag_enabled: true, use_new_listening_stats_screen: true})
  await backEnd.control('PUT', '/test/flags', {flags: ['android_auto', 'autoplay-hero'].map(id => ({id, enabled: true}))})
}

async function wander(world, phone) {
  const chance = chanceFrom(seed + phone)
  const pick = list => list[Math.floor(chance() * list.length)]
  const [os, car] = phone % 2 ? ['ios', 'carplay'] : ['android', 'auto']
  let listener = 'free@example.com'
  const {context, page} = await openDevice(world.browser)
  const trail = []
  const found = []
  let isOnline = true
  let lastCut = 0
  let lost = LOST
  const report = what => {
    if (found.some(({sort}) => sort === what.slice(0, 60))) return
    found.push({sort: what.slice(0, 60), what, trail: trail.slice(-12)})
    void page.screenshot({path: `${folder('wander')}/${seed}-${phone}-${found.length}.png`}).catch(() => undefined)
  }
  context.on('page', opened => opened !== page && void opened.close()) // a link that leads outside
  page.on('pageerror', failure => report(`uncaught: ${failure.stack}`))
  page.on('console', message => {
    // A request that failed is named by its address alone.
    const text = message.text().replace(/^Failed to load resource/, `$& ${message.location().url}`)
    const isCut = !isOnline || Date.now() - lastCut < PATIENCE_MS
    if (message.type() === 'error' && !isCut && !KNOWN.test(text)) report(`console: ${text}`)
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
    carRow: async () => trail.push(await page.evaluate(pressCarRow, [car, chance()])),
    tier: () => world.backEnd.changeUser(listener, {entitlement: pick(['free', 'brimolaPlus'])}),
    network: async () => {
      const wasOnline = isOnline
      isOnline = false
      // The routes are changed on every page, also on one that is closing.
      while (context.pages().length > 1) await page.waitForTimeout(50)
      await (wasOnline ? loseNetwork(page) : findNetwork(page))
      isOnline = !wasOnline
      lastCut = Date.now()
    },
    restart: () => page.reload(),
  }

  await page.goto(`${withDevices}&os=${os}`)
  for (let press = 0; press < presses / PHONES; press++) {
    try {
      let targets = await page.evaluate(findTargets)
      for (const from = Date.now(); !targets.length && Date.now() - from < PATIENCE_MS; targets = await page.evaluate(findTargets))
        await page.waitForTimeout(250)
      const shown = await page.evaluate(() => document.body.textContent)
      if (shown.includes('Oops!')) report(`Oops! ${shown.slice(0, 200)}`)
      if (!targets.length) {
        report(`a dead end: ${shown.slice(0, 200)}`)
        await page.reload()
        continue
      }
      const tabs = await page.evaluate(() => document.querySelectorAll('[data-testid=tab-home]').length)
      if (tabs > 1) report('the tabs stand there twice')
      lost = tabs ? 0 : lost + 1
      if (lost > LOST && isOnline) {
        trail.push('signs in')
        await page.goto(`${withDevices}&os=${os}`)
        await world.backEnd.reset()
        await switchOn(world.backEnd)
        listener = pick(['free@example.com', 'plus@example.com'])
        await signIn(page, listener)
        lost = 0
        continue
      }
      if (chance() < 0.06) {
        const device = pick(Object.keys(devices))
        trail.push(device)
        await devices[device]()
      } else {
        const target = pick(targets)
        trail.push(target.name)
        await page.mouse.click(target.x, target.y)
        if (await page.evaluate(() => document.activeElement?.matches('input'))) await page.keyboard.type(pick(['fe', 'the ferry', 'x@y.z', '12345678 9']))
      }
      await page.waitForTimeout(chance() * 120)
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
// A world each: whoever signs in finds the listeners as they were.
const worlds = await Promise.all(Array.from({length: PHONES}, createWorld))
const found = (await Promise.all(worlds.map(wander))).flat()
for (const {what, trail} of found) console.log(`\n${what}\n  after: ${trail.join(' > ')}`)
console.log(`\n${found.length} findings`)
await Promise.all(worlds.map(({browser}) => browser.close()))
process.exit(found.length ? 1 : 0)
