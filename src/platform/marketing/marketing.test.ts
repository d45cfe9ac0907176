import {expect, test, vi} from 'vitest'
import {services} from '../services'
import {marketing} from './marketing'

test('a dismissed card does not come back with a stale response', async () => {
  let offered = ['picnic', 'sale']
  let delayMs = 30
  vi.stubGlobal('fetch', async (url: string) => {
    const cards = offered.map(id => ({id}))
    if (url.includes('/marketing?')) await new Promise(resolve => setTimeout(resolve, delayMs))
    return Response.json({cards, flags: []})
  })
  services.configure({url: 'http://services'})
  let shown: object[] = []
  marketing.onContentCards(cards => {
    shown = cards
  })
  marketing.requestContentCardsRefresh()
  await new Promise(resolve => setTimeout(resolve, 10))
  offered = ['picnic']
  delayMs = 0
  marketing.requestContentCardsRefresh()
  await new Promise(resolve => setTimeout(resolve, 40))
  expect(shown).toEqual([{id: 'picnic'}])
})
