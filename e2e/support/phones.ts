import {mkdirSync} from 'node:fs'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {describe, type TestContext, test} from 'vitest'
import type {BackEnd} from './backEnd'
import {BrowserHands} from './browserHands'
import type {Hands} from './hands'
import {journey, workersBackEnd} from './journey'
import {PhoneHands} from './phone/hands'
import {Phone, type System} from './phone/phone'
import {takePicture} from './phone/picture'
import type {Screen} from './phone/tree'

/** A phone's size, the parts of its screen that the system keeps for itself, and the text size that its owner has chosen. */
type PhoneScreen = Partial<Screen>

const TALL = 800 // lower phones have neither a notch nor a hole for the camera

/** What the system keeps for its bars. */
const insetsOf = (os: System, height: number) => {
  const [top, bottom] = os === 'ios' ? (height < TALL ? [20, 0] : [59, 34]) : height < TALL ? [24, 48] : [48, 24]
  return {top, bottom, left: 0, right: 0} as Screen['insets']
}

type OnPhone = {me: PhoneHands; phone: Phone; backEnd: BackEnd}

/** With PICTURES=folder what each phone shows last is kept there, and what "picture" is called for on the way. Without, only what it shows when its road fails. */
const {PICTURES} = process.env
const failures = fileURLToPath(new URL('../../.build/pictures', import.meta.url))

async function walk(os: System, {height = 844, ...screen}: PhoneScreen, road: (on: OnPhone) => Promise<void>, {task}: TestContext): Promise<void> {
  const backEnd = await workersBackEnd()
  await backEnd.reset()
  const phone = new Phone(os, {width: 390, height, fontScale: 1, insets: insetsOf(os, height), ...screen}, backEnd.port)
  const name = `${task.name} (${os})`.replace(/[^\w() -]/g, '')
  const keep = async (folder: string, part = '') => {
    mkdirSync(folder, {recursive: true})
    const file = join(folder, `${name}${part && ` - ${part}`}.png`)
    await takePicture(phone, file)
    return file
  }
  const me = new PhoneHands(phone, async part => void (PICTURES && (await keep(PICTURES, part))))
  try {
    phone.start()
    await road({me, phone, backEnd})
    phone.check()
    await me.picture()
  } catch (failure) {
    const picture = await keep(PICTURES ?? failures).catch(String)
    if (failure instanceof Error) failure.message += `\nWhat the phone showed: ${picture}`
    throw failure
  } finally {
    phone.throwAway()
  }
}

/** A road on the bundles of both systems. */
export function onPhones(name: string, road: (on: OnPhone) => Promise<void>, screen: PhoneScreen = {}): void {
  describe.each(['ios', 'android'] as const)('%s', os => {
    test(name, context => walk(os, screen, road, context))
  })
}

/** A road that is the same on both phones and in a browser: each of the two runs of the journeys walks its own part. */
export function everywhere(name: string, road: (on: {me: Hands; backEnd: BackEnd}) => Promise<void>): void {
  if (process.env.HANDS === 'phones') onPhones(name, road)
  else
    journey(name, async ({page, backEnd}) => {
      const me = new BrowserHands(page)
      await me.open()
      await road({me, backEnd})
    })
}
