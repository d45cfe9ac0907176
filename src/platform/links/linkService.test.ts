import {expect, test} from 'vitest'
import {services} from '../services'
import {latestParams, sortOut} from './linkService'

test('a link is reported by the system or by the link service, the answer to a log-in by neither', async () => {
  services.configure({url: 'http://links'})
  expect(sortOut('https://brimola.example/shows/kiln')).toBe('https://brimola.example/shows/kiln')
  expect(sortOut('brimola:///shows/kiln')).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/shows/kiln'})

  for (const answer of ['brimola://login/amazon?code=secret&state=1', 'com.googleusercontent.apps.local:/oauth2redirect?code=secret'])
    expect(sortOut(answer)).toBeNull()
  expect(await latestParams()).toMatchObject({$deeplink_path: '/shows/kiln'})
})
