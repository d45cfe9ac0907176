// Measures how long pages take to open, in a browser without a debugger. With one attached, as Playwright does, the browser parses all scripts
// again at the first request, which distorts the times of large scripts.
import {spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {createServer} from 'node:http'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {chromium} from 'playwright-core'
import {median} from './report.mjs'

const ROUNDS = 20
const WARM_UP = 3
const TIMEOUT_MS = 180_000

/** Runs in each page. Reports when one of the texts is visible and can be tapped. */
function reportWhenReady(texts, to) {
  const isTappable = element => {
    const {left, top, width, height} = element.getBoundingClientRect()
    const hit = document.elementFromPoint(left + width / 2, top + height / 2)
    return hit !== null && (hit.contains(element) || element.contains(hit))
  }
  const poll = () => {
    const isReady = element => texts.includes(element.textContent) && element.checkVisibility({opacityProperty: true}) && isTappable(element)
    if (![...document.querySelectorAll('[dir]')].some(isReady)) return requestAnimationFrame(poll)
    const ms = performance.now()
    setTimeout(() => {
      navigator.sendBeacon(to, JSON.stringify({path: location.pathname, ms}))
      window.opener.postMessage('seen', '*')
    }, 200)
  }
  requestAnimationFrame(poll)
}

/** Opens the pages alternately, so that a busy machine affects all of them equally. Each opens a second after the previous one was ready. */
function openPages(addresses, rounds) {
  let opened = 0
  let popup
  const next = () => {
    popup?.close()
    if (opened < rounds * addresses.length) popup = open(addresses[opened++ % addresses.length])
  }
  addEventListener('message', () => setTimeout(next, 1000))
  next()
}

/** Returns the median time in ms for each path until one of the texts is visible. `prepare` can sign in a user first. */
export async function timeOpenings({paths, texts, home, servePages, hostRules, backEnd, prepare}) {
  const addresses = paths.map(path => new URL(path, home).href)
  const measured = Object.fromEntries(paths.map(path => [path, []]))
  const collector = createServer(async (request, response) => {
    let text = ''
    for await (const piece of request) text += piece
    response.end()
    const {path, ms} = JSON.parse(text)
    measured[path]?.push(ms)
  }).listen(0, '127.0.0.1')
  await once(collector, 'listening')
  const script = (work, ...values) => `<script>(${work})(${values.map(value => JSON.stringify(value)).join(', ')})</script>`
  const reportScript = script(reportWhenReady, texts, `http://127.0.0.1:${collector.address().port}/`)
  const rules = hostRules(await servePages(0, reportScript), backEnd.port)
  const profile = mkdtempSync(join(tmpdir(), 'brimola-bench-'))

  const signedIn = await chromium.launchPersistentContext(profile, {executablePath: process.env.CHROMIUM, args: [rules]})
  await prepare?.(await signedIn.newPage())
  await signedIn.close()
  const flags = ['--headless', '--disable-gpu', '--disable-popup-blocking', '--disable-background-networking', '--no-first-run', '--window-size=390,844']
  if (process.getuid?.() === 0) flags.push('--no-sandbox')
  const openerServer = createServer((_request, response) => response.setHeader('content-type', 'text/html').end(script(openPages, addresses, ROUNDS))).listen(
    0,
    '127.0.0.1',
  )
  await once(openerServer, 'listening')
  const browser = spawn(process.env.CHROMIUM, [...flags, rules, `--user-data-dir=${profile}`, `http://127.0.0.1:${openerServer.address().port}/`], {
    stdio: 'ignore',
  })
  try {
    const until = Date.now() + TIMEOUT_MS
    while (paths.some(path => measured[path].length < ROUNDS)) {
      if (Date.now() > until) throw new Error('The pages did not open in time.')
      await new Promise(resolve => setTimeout(resolve, 200))
    }
  } finally {
    browser.kill()
    await once(browser, 'exit')
    rmSync(profile, {recursive: true, force: true, maxRetries: 5})
    for (const server of [collector, openerServer]) server.close()
  }
  return Object.fromEntries(paths.map(path => [path, median(measured[path].slice(WARM_UP))]))
}
