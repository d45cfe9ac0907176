import {mkdirSync} from 'node:fs'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {describe, type TestContext, test} from 'vitest'
import type {BackEnd} from './backEnd'
import {BrowserHands} from './browserHands'
import type {Hands} from './hands'
import {journey, workersBackEnd} from './journey'
import {PhoneHands} from './phone/hands'
import {visit} from './phone/modules/casting'
import {Phone, type System} from './phone/phone'
import {takePicture} from './phone/picture'
import type {Screen} from './phone/tree'

/** The size, the safe area insets and the text size of a phone. */
type PhoneScreen = Partial<Screen>

const TALL = 800 // phones that are less tall have no notch

/** The safe area insets. */
const insetsOf = (os: System, height: number) => {
  const [top, bottom] = os === 'ios' ? (height < TALL ? [20, 0] : [59, 34]) : height < TALL ? [24, 48] : [48, 24]
  return {top, bottom, left: 0, right: 0} as Screen['insets']
}

export type OnPhone = {
  me: PhoneHands
  phone: Phone
  backEnd: BackEnd
  /** Starts another phone of the same system at the same home. */
  addPhone(): {me: PhoneHands; phone: Phone}
}

/** With PICTURES=folder, saves a screenshot at the end of each test and at each call of `picture`. Otherwise only when a test fails. */
const {PICTURES} = process.env
const failures = fileURLToPath(new URL('../../.build/pictures', import.meta.url))

async function runOnPhone(os: System, {height = 844, ...screen}: PhoneScreen, run: (on: OnPhone) => Promise<void>, {task}: TestContext): Promise<void> {
  const backEnd = await workersBackEnd()
  await backEnd.reset()
  const createPhone = () => new Phone(os, {width: 390, height, fontScale: 1, insets: insetsOf(os, height), ...screen}, backEnd.port)
  const phone = createPhone()
  const others: Phone[] = []
  const name = `${task.name} (${os})`.replace(/[^\w() -]/g, '')
  const saveScreenshot = async (folder: string, part = '') => {
    mkdirSync(folder, {recursive: true})
    const file = join(folder, `${name}${part && ` - ${part}`}.png`)
    await takePicture(phone, file)
    return file
  }
  const me = new PhoneHands(phone, async part => void (PICTURES && (await saveScreenshot(PICTURES, part))))
  function addPhone() {
    const added = createPhone()
    others.push(added)
    visit(added, phone)
    added.start()
    return {me: new PhoneHands(added), phone: added}
  }
  try {
    phone.start()
    await run({me, phone, backEnd, addPhone})
    for (const each of [phone, ...others]) each.check()
    await me.picture()
  } catch (failure) {
    const picture = await saveScreenshot(PICTURES ?? failures).catch(String)
    if (failure instanceof Error) failure.message += `\nWhat the phone showed: ${picture}`
    throw failure
  } finally {
    for (const each of [phone, ...others]) each.destroy()
  }
}

/** Defines a test that runs on the bundles of both phone systems. */
export function onPhones(name: string, run: (on: OnPhone) => Promise<void>, screen: PhoneScreen = {}): void {
  describe.each(['ios', 'android'] as const)('%s', os => {
    test(name, context => runOnPhone(os, screen, run, context))
  })
}

/** Defines a test that runs both on phones and in a browser. The Vitest projects "phones" and "journeys" each run their part. */
export function everywhere(name: string, run: (on: {me: Hands; backEnd: BackEnd}) => Promise<void>): void {
  if (process.env.HANDS === 'phones') onPhones(name, run)
  else
    journey(name, async ({page, backEnd}) => {
      const me = new BrowserHands(page)
      await me.open()
      await run({me, backEnd})
    })
}
