import {expect, test} from 'vitest'
import {services} from '../services'
import {hasQueryParam, latestParams, sortOut} from './linkService'

test('a link is reported by the system or by the link service, the answer to a log-in by neither', async () => {
  services.configure({url: 'http://links'})
  expect(sortOut('https://brimola.example/shows/kiln')).toBe('https://brimola.example/shows/kiln')
  expect(sortOut('brimola:///shows/kiln')).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/shows/kiln'})

  expect(sortOut('brimola://player/1002040?_branch_referrer=letter&autoplay=1')).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/player/1002040?autoplay=1'})

  for (const answer of ['brimola://login/amazon?code=secret&state=1', 'com.googleusercontent.apps.local:/oauth2redirect?code=secret'])
    expect(sortOut(answer)).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/player/1002040?autoplay=1'})
})

test.each([
  ['https://a.example/?x=1&ref', true],
  ['https://a.example/?xref=1', false],
  ['https://a.example/ref', false],
])('%s has the parameter "ref": %s', (url, has) => expect(hasQueryParam(url, 'ref')).toBe(has))
