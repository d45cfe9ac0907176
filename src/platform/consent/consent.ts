import {runExclusive} from '#/platform/async/runExclusive'
import {alerts} from '../alerts/alerts'
import {keyValue} from '../keyValue/keyValue'
import {createListeners} from '../listeners'
import {services} from '../services'
import type {Consent} from './contract'

type Choices = Record<string, number>
type Stored = {choices: Choices; sent: boolean}

const STORED_KEY = 'consent.choices'

const changes = createListeners<[before: Choices, now: Choices]>()
const known = new Set<string>()
let reading: Promise<Stored> | undefined
let following = false

async function read(): Promise<Stored> {
  const text = await keyValue.read(STORED_KEY)
  return text ? JSON.parse(text) : {choices: {}, sent: true}
}
const stored = () => {
  reading ??= read()
  return reading
}

const statusOf = (choices: Choices, id: string) => choices[id] ?? 1

async function keep(choices: Choices, sent: boolean) {
  const before = (await stored()).choices
  reading = Promise.resolve({choices, sent})
  changes.tell(before, choices)
  await keyValue.write(STORED_KEY, JSON.stringify({choices, sent})).catch(() => undefined) // on a full disk the service alone remembers
}

async function send(choices: Choices): Promise<boolean> {
  return (await services.post(`/consent/${await services.device()}`, choices)) !== null
}

/** The service hears of one choice after the other, so that it remembers the newest. */
const sendNewest = () =>
  runExclusive('consent', async () => {
    const newest = await stored()
    if (newest.sent || !(await send(newest.choices))) return
    if ((await stored()) === newest) await keep(newest.choices, true)
  })

async function choose(status: number) {
  await keep({...(await stored()).choices, ...Object.fromEntries([...known].map(id => [id, status]))}, false) // holds at once, also without a network
  await sendNewest()
}

export const consent: Consent = {
  async start() {
    await sendNewest()
    const before = await stored()
    const answer = await services.get<Choices>(`/consent/${await services.device()}`)
    // A choice that the service has not heard of, or that was made while it answered, is newer than the one it remembers.
    if (answer && before.sent && (await stored()) === before) await keep(answer, true)
    if (!following) services.onChange('consent', value => void keep(value as Choices, true))
    following = true
    return {status: answer !== null}
  },
  async getStatus(serviceId) {
    known.add(serviceId)
    return statusOf((await stored()).choices, serviceId)
  },
  setBroadcastIds(ids) {
    for (const id of ids) known.add(id)
  },
  onChange(serviceId, cb) {
    known.add(serviceId)
    return changes.add((before, now) => {
      const status = statusOf(now, serviceId)
      if (status !== statusOf(before, serviceId)) cb(serviceId, status)
    })
  },
  showBanner: () =>
    alerts.show('Privacy Preferences', 'May we use services that measure how Brimola is used and choose offers for you?', [
      {text: 'Allow all', onPress: () => void choose(1)},
      {text: 'Refuse all', onPress: () => void choose(0)},
      {text: 'Cancel', style: 'cancel'}, // whoever only looks keeps what they have chosen
    ]),
}
