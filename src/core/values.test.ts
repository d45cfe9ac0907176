import {expect, test} from 'vitest'
import {get, getSorting, isFalsy, parse, set, stableSort} from './values'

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

test('isFalsy only differs from "!" for the number 0', () => {
  expect([null, undefined, false, '', Number.NaN].map(isFalsy)).toEqual([true, true, true, true, true])
  expect([0, '0', []].map(isFalsy)).toEqual([false, false, false])
})

test('sorting returns a copy, in which equal items keep their order', () => {
  const items = [
    {name: 'a', size: 1},
    {name: 'b', size: 2},
    {name: 'c', size: 1},
  ]
  const sorted = (order?: 'asc' | 'desc') => stableSort(items, getSorting(order, 'size')).map(({name}) => name)
  expect([sorted(), sorted('desc')]).toEqual([
    ['a', 'c', 'b'],
    ['b', 'a', 'c'],
  ])
  expect(items.map(({name}) => name)).toEqual(['a', 'b', 'c'])
})
