import {expect, test, vi} from 'vitest'
import {analytics} from '#/platform/analytics/analytics'
import {EVENTS} from './events'
import {trackEvent} from './track'

test('sends all properties as strings, and leaves out empty ones', async () => {
  const sent = vi.spyOn(analytics, 'track').mockReturnValue()
  trackEvent(EVENTS.SHARE_OPEN, {item_count: 3, is_plus: false, shows: ['Kiln', 'Small Hours'], place: {row: 1}, nothing: null, empty: ''})
  await expect.poll(() => sent.mock.calls).toHaveLength(1)
  const [, properties] = sent.mock.calls[0] ?? []
  expect(properties).toMatchObject({item_count: '3', is_plus: 'false', shows: 'Kiln,Small Hours', place: '{"row":1}'})
  expect(Object.values(properties ?? {}).every(value => typeof value === 'string' && value)).toBe(true)
})
