import {expect, test} from 'vitest'
import {runLatest} from './runExclusive'

test('tasks with the same name never overlap, and a waiting task is skipped when a newer one follows', async () => {
  const log: string[] = []
  const save = (change: string) =>
    runLatest('show', async () => {
      log.push(`${change} begins`)
      await new Promise(resolve => setTimeout(resolve, 5))
      log.push(`${change} ends`)
    })
  const first = save('follow')
  await expect.poll(() => log).toEqual(['follow begins'])
  const areNewest = await Promise.all([first, ...['unfollow', 'follow again', 'unfollow again'].map(save)])
  expect(log).toEqual(['follow begins', 'follow ends', 'unfollow again begins', 'unfollow again ends'])
  expect(areNewest).toEqual([false, false, false, true])
})
