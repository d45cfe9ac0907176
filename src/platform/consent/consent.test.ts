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
  ['is still being told of the one before', () => press('Allow all')],
  ['is being asked what it remembers', () => void consent.start('', '', '', {}, true)],
])('a refusal holds that is made while the service %s', async (_moment, begin) => {
  let remembered: unknown
  let delay: Promise<unknown> | undefined
  vi.stubGlobal('fetch', async (_url: string, {body}: {body?: string}) => {
    const answer = remembered
    await delay
    if (body) remembered = JSON.parse(body)
    return Response.json(body ? remembered : answer)
  })
  services.configure({url: 'http://services'})
  await consent.getStatus(SERVICE)
  press('Allow all')
  await expect.poll(() => remembered).toEqual({[SERVICE]: 1})

  delay = new Promise(resolve => setTimeout(resolve, 50))
  begin()
  await new Promise(resolve => setTimeout(resolve, 10))
  delay = undefined
  press('Refuse all')
  await new Promise(resolve => setTimeout(resolve, 80))
  expect([await consent.getStatus(SERVICE), remembered]).toEqual([0, {[SERVICE]: 0}])
})
