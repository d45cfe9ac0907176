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
let cached: Promise<Stored> | undefined
let isSubscribed = false

async function read(): Promise<Stored> {
  const text = await keyValue.read(STORED_KEY)
  return text ? JSON.parse(text) : {choices: {}, sent: true}
}
const stored = () => {
  cached ??= read()
  return cached
}

const statusOf = (choices: Choices, id: string) => choices[id] ?? 1

async function save(choices: Choices, sent: boolean) {
  const before = (await stored()).choices
  cached = Promise.resolve({choices, sent})
  changes.notify(before, choices)
  await keyValue.write(STORED_KEY, JSON.stringify({choices, sent})).catch(() => undefined) // on a full disk only the service stores it
}

async function send(choices: Choices): Promise<boolean> {
  return (await services.post(`/consent/${await services.device()}`, choices)) !== null
}

/** Sends choices one at a time, so that the service stores the newest. */
const sendNewest = () =>
  runExclusive('consent', async () => {
    const newest = await stored()
    if (newest.sent || !(await send(newest.choices))) return
    if ((await stored()) === newest) await save(newest.choices, true)
  })

async function choose(status: number) {
  await save({...(await stored()).choices, ...Object.fromEntries([...known].map(id => [id, status]))}, false) // takes effect immediately, even offline
  await sendNewest()
}

export const consent: Consent = {
  async start() {
    await sendNewest()
    const before = await stored()
    const response = await services.get<Choices>(`/consent/${await services.device()}`)
    // The response is stale if a choice was not sent yet, or was made during the request.
    if (response && before.sent && (await stored()) === before) await save(response, true)
    if (!isSubscribed) services.onChange('consent', value => void save(value as Choices, true))
    isSubscribed = true
    return {status: response !== null}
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
      {text: 'Cancel', style: 'cancel'}, // keeps the current choice
    ]),
}
