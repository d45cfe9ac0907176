import {expect, test, vi} from 'vitest'
import {keepScreenOn} from './keepScreenOn.web'

const settle = () => new Promise(resolve => setTimeout(resolve, 5))

test('nothing keeps the screen on once a film has stopped, however quickly it went on and off before', async () => {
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
  const held = () => locks.filter(({released}) => !released).length

  for (const on of [true, false, true]) keepScreenOn(on)
  await vi.waitFor(() => expect(locks).toHaveLength(2))
  await settle()
  expect(held()).toBe(1)

  // The browser lets go of a page that is hidden.
  for (const lock of locks) lock.released = true
  page.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(held()).toBe(1))
  keepScreenOn(false)
  await settle()
  expect(held()).toBe(0)
})
