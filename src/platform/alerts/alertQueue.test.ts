import {expect, test} from 'vitest'
import {createAlertQueue} from './alertQueue'
import type {AlertButton} from './contract'

test('an alert appears once while it is open, and again for the next failure; another one waits for its turn and for the foreground', () => {
  const shown: {title: string; buttons: AlertButton[]}[] = []
  let isInForeground = false
  const {show, reopen} = createAlertQueue(alert => isInForeground && shown.push(alert) > 0)
  const titles = () => shown.map(({title}) => title)

  for (const _download of [1, 2, 3]) show('Content Not Available')
  show('Playback Error')
  expect(titles()).toEqual([])
  isInForeground = true
  reopen()
  reopen()
  expect(titles()).toEqual(['Content Not Available'])
  shown[0]?.buttons[0]?.onPress?.()
  expect(titles()).toEqual(['Content Not Available', 'Playback Error'])
  reopen({isClosed: true})
  show('Content Not Available')
  shown[2]?.buttons[0]?.onPress?.()
  expect(titles()).toEqual(['Content Not Available', 'Playback Error', 'Playback Error', 'Content Not Available'])
})
