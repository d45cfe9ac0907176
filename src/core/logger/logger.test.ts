import {expect, test, vi} from 'vitest'
import {monitoring} from '#/platform/monitoring/monitoring'
import {info, trace} from './logger'

const url = 'https://example.com/a.mp3?token=secret&b=1'

test.each<[string, () => void, unknown[]]>([
  ['a breadcrumb', () => trace(`Is ${url} playing?`), ['Is https://example.com/a.mp3 playing?']],
  ['the data of a breadcrumb', () => trace('Loading', {url, by: 'user'}), ['Loading {"url":"https://example.com/a.mp3","by":"user"}']],
  ['a property', () => info('Loading', {url}), ['Loading', 'info', {url: 'https://example.com/a.mp3'}]],
  ['a nested property', () => info('Loading', {track: {url, id: 1}}), ['Loading', 'info', {track: '{"url":"https://example.com/a.mp3","id":1}'}]],
])('the query of a URL is left out of %s', (_title, log, expected) => {
  const sent = vi.fn()
  vi.spyOn(monitoring, 'addBreadcrumb').mockImplementation(sent)
  vi.spyOn(monitoring, 'logMessage').mockImplementation(sent)
  log()
  expect(sent).toHaveBeenCalledWith(...expected)
})
