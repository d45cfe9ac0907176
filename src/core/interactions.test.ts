import {expect, test, vi} from 'vitest'
import {clearInteractionHandle, createInteractionHandle, hasHandle, runAfterInteractions} from './interactions'

const nextTask = () => new Promise(resolve => setTimeout(resolve, 5))

test('callbacks run in order once every interaction has ended', async () => {
  const done: string[] = []
  createInteractionHandle('Home')
  createInteractionHandle('Home')
  createInteractionHandle('Full Screen Player')
  runAfterInteractions(() => done.push('first'))
  runAfterInteractions(() => done.push('cancelled'))()
  runAfterInteractions(() => done.push('second'))

  clearInteractionHandle('Home')
  await nextTask()
  expect(['Home', 'Full Screen Player'].map(hasHandle)).toEqual([false, true])
  expect(done).toEqual([])

  clearInteractionHandle('Full Screen Player')
  await nextTask()
  expect(done).toEqual(['first', 'second'])
})

test('an interaction that is never cleared times out after a second', () => {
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
