import {alerts} from '../alerts/alerts'
import {keyValue} from '../keyValue/keyValue'
import {services} from '../services'
import type {Consent} from './contract'

type Choices = Record<string, number>
type Stored = {choices: Choices; sent: boolean}

const STORED_KEY = 'consent.choices'

const listeners = new Set<{serviceId: string; cb(id: string, status: number): void}>()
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
  for (const {serviceId, cb} of [...listeners]) {
    const status = statusOf(choices, serviceId)
    if (status !== statusOf(before, serviceId)) cb(serviceId, status)
  }
  await keyValue.write(STORED_KEY, JSON.stringify({choices, sent})).catch(() => undefined) // on a full disk the service alone remembers
}

async function send(choices: Choices): Promise<boolean> {
  return (await services.post(`/consent/${await services.device()}`, choices)) !== null
}

async function choose(status: number) {
  const choices = {...(await stored()).choices, ...Object.fromEntries([...known].map(id => [id, status]))}
  await keep(choices, false) // holds at once, also without a network
  if (await send(choices)) await keep(choices, true)
}

export const consent: Consent = {
  async start() {
    const {choices, sent} = await stored()
    // A choice made offline is newer than the one the service remembers.
    if (!sent && (await send(choices))) await keep(choices, true)
    const answer = await services.get<Choices>(`/consent/${await services.device()}`)
    if (answer && (await stored()).sent) await keep(answer, true)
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
    const listener = {serviceId, cb}
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
  showBanner: () =>
    alerts.show('Privacy Preferences', 'May we use services that measure how Brimola is used and choose offers for you?', [
      {text: 'Allow all', onPress: () => void choose(1)},
      {text: 'Refuse all', onPress: () => void choose(0)},
    ]),
}
