import {expect, test, vi} from 'vitest'
import {keyValue} from '#/platform/keyValue/keyValue'
import {PLAYBACK_SPEED_KEY} from './keys'
import {getAllAsyncStorageKeys, getAsyncStorageItem, removeAsyncStorageItem, setAsyncStorageItem} from './storage'

test('when the disk is full, writes and removals still last until the app ends', async () => {
  await setAsyncStorageItem(PLAYBACK_SPEED_KEY, 1)
  const refusing = (['write', 'remove'] as const).map(change => vi.spyOn(keyValue, change).mockRejectedValue(new Error('The disk is full')))
  await setAsyncStorageItem(PLAYBACK_SPEED_KEY, 2)
  expect(await getAsyncStorageItem(PLAYBACK_SPEED_KEY)).toBe(2)
  await removeAsyncStorageItem(PLAYBACK_SPEED_KEY)
  expect([await getAsyncStorageItem(PLAYBACK_SPEED_KEY), await getAllAsyncStorageKeys()]).toEqual([null, []])

  for (const spy of refusing) spy.mockRestore()
  await setAsyncStorageItem(PLAYBACK_SPEED_KEY, 3)
  expect(await keyValue.read(PLAYBACK_SPEED_KEY)).toBe('3')
})
