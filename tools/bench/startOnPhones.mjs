// Measures the start on the bundles for phones, in a simulated phone: after hours offline it must be as fast as after a minute.
// Its layout engine only runs in an ES module, hence "type" in e2e/package.json.
import {setTimeout as sleep} from 'node:timers/promises'
import {tsImport} from 'tsx/esm/api'
import {median, row} from './report.mjs'

const ROUNDS = 7
const UNSENT = 400

export async function measure({backEnd}) {
  const support = name => tsImport(`../../e2e/support/${name}.ts`, import.meta.url)
  const [{Phone}, {PhoneHands}, {signIn}, {storeUnsentEvents}] = await Promise.all(['phone/phone', 'phone/hands', 'hands', 'phone/unsentEvents'].map(support))
  for (const os of ['ios', 'android']) {
    const phone = new Phone(os, {width: 390, height: 844, fontScale: 1, insets: {top: 48, bottom: 24, left: 0, right: 0}}, backEnd.port)
    const me = new PhoneHands(phone)
    phone.start()
    await signIn(me)
    phone.connect(false)
    const times = new Map([0, UNSENT].map(unsent => [unsent, []]))
    for (let round = 0; round < ROUNDS; round++) {
      for (const [unsent, measured] of times) {
        phone.kill()
        storeUnsentEvents(phone, unsent)
        const started = performance.now()
        phone.start()
        while (!me.texts().includes('My Library')) await sleep(1)
        measured.push(performance.now() - started)
      }
    }
    phone.destroy()
    row(`first usable screen, ${os}, ${UNSENT} unsent events`, 'ms', median(times.get(UNSENT)), {beside: median(times.get(0)), name: 'none', more: 50})
  }
}
