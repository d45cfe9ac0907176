import {expect, test} from 'vitest'
import {get, parse, set} from './values'

const episode = {'a.b': 1, a: {b: 2}, history: {items: [{percent: 0, note: null}]}}

test.each([
  ['history.items.0.percent', 0],
  ['history.items[0].percent', 0],
  ['history.items.0.note', null],
  ['a.b', 1],
  ['history.missing.items', 'default'],
  ['', 'default'],
])('get "%s"', (path, value) => expect(get(episode, path, 'default')).toBe(value))

test('set creates missing levels', () => {
  const record = {}
  set(record, 'items.0.percent', 5)
  expect(record).toEqual({items: {0: {percent: 5}}})
})

test.each([
  ['{"a":1}', {a: 1}],
  ['null', null],
  ['{', {}],
  [{a: 1}, {}],
])('parse %j', (text, value) => expect(parse(text, 'test')).toEqual(value))
