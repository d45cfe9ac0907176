import {expect, test, vi} from 'vitest'
import {alerts} from '../alerts/alerts'
import {services} from '../services'
import {consent} from './consent'

const SERVICE = 'analytics'

function press(wanted: 'Allow all' | 'Refuse all') {
  vi.spyOn(alerts, 'show').mockImplementationOnce((_title, _message, buttons) => buttons?.find(({text}) => text === wanted)?.onPress?.())
  consent.showBanner()
}

test.each([
  ['is still receiving the previous choice', () => press('Allow all')],
  ['is still sending its stored choice', () => void consent.start('', '', '', {}, true)],
])('a refusal is kept when it is made while the service %s', async (_moment, startRequest) => {
  let saved: unknown
  let delay: Promise<unknown> | undefined
  vi.stubGlobal('fetch', async (_url: string, {body}: {body?: string}) => {
    const response = saved
    await delay
    if (body) saved = JSON.parse(body)
    return Response.json(body ? saved : response)
  })
  services.configure({url: 'http://services'})
  await consent.getStatus(SERVICE)
  press('Allow all')
  await expect.poll(() => saved).toEqual({[SERVICE]: 1})

  delay = new Promise(resolve => setTimeout(resolve, 50))
  startRequest()
  await new Promise(resolve => setTimeout(resolve, 10))
  delay = undefined
  press('Refuse all')
  await new Promise(resolve => setTimeout(resolve, 80))
  expect([await consent.getStatus(SERVICE), saved]).toEqual([0, {[SERVICE]: 0}])
})
