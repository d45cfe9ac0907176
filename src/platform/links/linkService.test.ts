import {expect, test, vi} from 'vitest'
import {services} from '../services'
import {handleSystemUrl, hasQueryParam, latestParams, onLink, openServiceLink} from './linkService'

test('a link is reported by the system or by the link service, a log-in redirect by neither', async () => {
  services.configure({url: 'http://links'})
  expect(handleSystemUrl('https://brimola.example/shows/kiln')).toBe('https://brimola.example/shows/kiln')
  expect(handleSystemUrl('brimola:///shows/kiln')).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/shows/kiln'})

  expect(handleSystemUrl('brimola://player/1002040?_branch_referrer=letter&autoplay=1')).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/player/1002040?autoplay=1'})

  for (const redirect of ['brimola://login/amazon?code=secret&state=1', 'com.googleusercontent.apps.local:/oauth2redirect?code=secret'])
    expect(handleSystemUrl(redirect)).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/player/1002040?autoplay=1'})
})

test('a short link that was pressed offline opens once there is a network, unless another one was pressed since', async () => {
  services.configure({url: 'http://links'})
  vi.useFakeTimers()
  let hasNetwork = false
  vi.stubGlobal('fetch', async (url: string) => {
    if (!hasNetwork) throw new TypeError('Failed to fetch')
    return Response.json({data: {$deeplink_path: new URL(url).pathname}})
  })
  const paths: (string | undefined)[] = []
  const stop = onLink(({params}) => paths.push(params.$deeplink_path))
  for (const code of ['first', 'second']) void openServiceLink(`http://links/l/${code}`)
  await vi.advanceTimersByTimeAsync(4000)
  hasNetwork = true
  await vi.advanceTimersByTimeAsync(20_000)
  expect(paths.filter(path => path?.startsWith('/links/'))).toEqual(['/links/second'])
  stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each([
  ['https://a.example/?x=1&ref', true],
  ['https://a.example/?xref=1', false],
  ['https://a.example/ref', false],
])('%s has the parameter "ref": %s', (url, has) => expect(hasQueryParam(url, 'ref')).toBe(has))
