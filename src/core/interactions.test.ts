import {expect, test, vi} from 'vitest'
import {clearInteractionHandle, createInteractionHandle, runAfterInteractions} from './interactions'

const nextTurn = () => new Promise(resolve => setTimeout(resolve, 5))

test('work waits for every open interaction and keeps its order', async () => {
  const done: string[] = []
  createInteractionHandle('Home')
  createInteractionHandle('Home')
  createInteractionHandle('Full Screen Player')
  runAfterInteractions(() => done.push('first'))
  runAfterInteractions(() => done.push('called off'))()
  runAfterInteractions(() => done.push('second'))

  clearInteractionHandle('Home')
  await nextTurn()
  expect(done).toEqual([])

  clearInteractionHandle('Full Screen Player')
  await nextTurn()
  expect(done).toEqual(['first', 'second'])
})

test('an interaction that nobody ends holds the work up for a second only', () => {
  vi.useFakeTimers()
  const run = vi.fn()
  createInteractionHandle('Home')
  runAfterInteractions(run)
  vi.advanceTimersByTime(900)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(200)
  expect(run).toHaveBeenCalled()
  vi.useRealTimers()
})
