import {expect, test, vi} from 'vitest'
import {BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import type {CarItem} from '../items'
import {createTreeLists} from './treeLists'

const episode = (id: string, detailText = ''): CarItem => ({id, type: 'episode', text: id, detailText})

test.each([
  ['the same list', [episode('a'), episode('b')], {whole: 0, single: []}],
  ['an entry with new progress', [episode('a'), episode('b', '7 min Remaining')], {whole: 0, single: ['b']}],
  ['a new entry', [episode('c'), episode('a'), episode('b')], {whole: 1, single: []}],
  ['another order', [episode('b'), episode('a')], {whole: 1, single: []}],
])('only the changes of a list are sent to the car: %s', (_title, items, sent) => {
  const lists = createTreeLists()
  lists.show('home', [episode('a'), episode('b')])
  const whole = vi.spyOn(BrimolaAndroidAuto, 'addChildrenToId')
  const single = vi.spyOn(BrimolaAndroidAuto, 'replaceChild')
  lists.show('home', items)
  expect({whole: whole.mock.calls.length, single: single.mock.calls.map(([{child}]) => child.id)}).toEqual(sent)
  vi.restoreAllMocks()
})
