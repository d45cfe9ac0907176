import {expect, test, vi} from 'vitest'
import {keepScreenOn} from './keepScreenOn.web'

const settle = () => new Promise(resolve => setTimeout(resolve, 5))

test('no wake lock remains after a video has stopped, even if it was started and stopped quickly', async () => {
  const locks: {released: boolean}[] = []
  const page = Object.assign(new EventTarget(), {visibilityState: 'visible'})
  const request = async () => {
    await settle()
    const lock = {released: false, release: async () => void Object.assign(lock, {released: true})}
    locks.push(lock)
    return lock
  }
  vi.stubGlobal('document', page)
  vi.stubGlobal('navigator', {wakeLock: {request}})
  const countHeld = () => locks.filter(({released}) => !released).length

  for (const on of [true, false, true]) keepScreenOn(on)
  await vi.waitFor(() => expect(locks).toHaveLength(2))
  await settle()
  expect(countHeld()).toBe(1)

  // The browser releases the wake lock when the page is hidden.
  for (const lock of locks) lock.released = true
  page.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(countHeld()).toBe(1))
  keepScreenOn(false)
  await settle()
  expect(countHeld()).toBe(0)
})
