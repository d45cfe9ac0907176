import {expect, test} from 'vitest'
import {timeout} from './timeout'

test.each([
  ['returns an empty result', async () => null, null],
  ['returns the message of a rejection', async () => Promise.reject(new Error('no network')), 'no network'],
  ['returns the message of a synchronous error', () => JSON.parse('{'), expect.stringContaining('JSON')],
  ['returns "TIMEOUT" for a call that never settles', () => new Promise(() => {}), 'TIMEOUT'],
])('%s', async (_title, callback, outcome) => expect(await timeout({callback, timeoutValue: 5})).toEqual(outcome))
