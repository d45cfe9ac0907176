import {expect, test} from 'vitest'
import type {AlertButton} from './contract'
import {showOnce} from './showOnce'

test('an alert appears once while it is open, and again for the next failure', () => {
  const shown: AlertButton[][] = []
  const show = showOnce((_title, _message, buttons = []) => shown.push(buttons))
  for (const _download of [1, 2, 3]) show('Content Not Available', 'Sorry')
  expect(shown).toHaveLength(1)
  shown[0]?.[0]?.onPress?.()
  show('Content Not Available', 'Sorry')
  expect(shown).toHaveLength(2)
})
