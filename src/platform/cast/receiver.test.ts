import {beforeEach, expect, test, vi} from 'vitest'

const stored = new Map<string, string>()
vi.stubGlobal('sessionStorage', {getItem: (key: string) => stored.get(key) ?? null, setItem: (key: string, value: string) => stored.set(key, value)})

const SECRET = 'token of the user'
const request = {mediaInfo: {contentId: '1002040', contentUrl: 'http://media', streamDuration: 60}, startTime: 20, customData: {authSession: SECRET}}

/** Restarts the application: only the receiver's own state remains. */
async function restart() {
  vi.resetModules()
  const [receiver, {currentSession}] = await Promise.all(['receiver', 'session'].map(name => import(`./${name}.web.ts`)))
  const getStatus = async () => {
    void receiver.resume()
    await vi.advanceTimersByTimeAsync(1200)
    const asked = currentSession()?.client.getMediaStatus()
    await vi.advanceTimersByTimeAsync(400)
    return asked
  }
  return {receiver, currentSession, getStatus}
}

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

test('a receiver keeps playing while the application is closed, and stores no token of the user', async () => {
  const {receiver, currentSession} = await restart()
  void receiver.connect('Kitchen')
  await vi.advanceTimersByTimeAsync(500)
  void currentSession()?.client.loadMedia(request)
  await vi.advanceTimersByTimeAsync(400)
  expect([...stored.values()].join()).not.toContain(SECRET)

  vi.setSystemTime(Date.now() + 8400)
  expect(await (await restart()).getStatus()).toMatchObject({playerState: 'playing', mediaInfo: {customData: {id: '1002040'}}, streamPosition: 30})

  vi.setSystemTime(Date.now() + 60_000)
  expect(await (await restart()).getStatus()).toBeNull()
})
