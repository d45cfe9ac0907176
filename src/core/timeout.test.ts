import {expect, test} from 'vitest'
import {timeout} from './timeout'

test.each([
  ['an empty result is a result', async () => null, null],
  ['a failure gives its message', async () => Promise.reject(new Error('no network')), 'no network'],
  ['a failure before the first wait counts too', () => JSON.parse('{'), expect.stringContaining('JSON')],
  ['a call that never ends times out', () => new Promise(() => {}), 'TIMEOUT'],
])('%s', async (_promise, callback, outcome) => expect(await timeout({callback, timeoutValue: 5})).toEqual(outcome))
