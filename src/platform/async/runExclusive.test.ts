import {expect, test} from 'vitest'
import {runLatest} from './runExclusive'

test('work under one name never overlaps, and a wish that was overtaken is not carried out', async () => {
  const log: string[] = []
  const carryOut = (wish: string) =>
    runLatest('show', async () => {
      log.push(`${wish} begins`)
      await new Promise(resolve => setTimeout(resolve, 5))
      log.push(`${wish} ends`)
    })
  const first = carryOut('follow')
  await expect.poll(() => log).toEqual(['follow begins'])
  const areNewest = await Promise.all([first, ...['unfollow', 'follow again', 'unfollow again'].map(carryOut)])
  expect(log).toEqual(['follow begins', 'follow ends', 'unfollow again begins', 'unfollow again ends'])
  expect(areNewest).toEqual([false, false, false, true])
})
