import {expect, test} from 'vitest'
import {getAlexaErrorURL, getAlexaSuccessURL, readAlexaLinkParams} from './alexaLink'

const own = 'http://localhost:4000/assistant/callback'
const link = {redirect_uri: own, client_id: 'assistant', state: 'a&b=1+1%20%', scope: 'profile listening'}

test.each([
  ['an unknown redirect URI', {...link, redirect_uri: 'https://elsewhere.example/callback'}],
  ['a redirect URI that only starts with a known one', {...link, redirect_uri: `${own}.elsewhere.example`}],
  ['no client id', {...link, client_id: ''}],
  ['no state', {...link, state: undefined}],
])('a link with %s is rejected', (_what, data) => expect(readAlexaLinkParams(data)).toBeNull())

test.each([
  ['the code', (address: string) => getAlexaSuccessURL({redirectUri: address, alexaState: link.state, authCode: 'c+d'}), 'code', 'c+d'],
  ['an error', (address: string) => getAlexaErrorURL({redirectUri: address, alexaState: link.state}), 'error', 'access_denied'],
])('the redirect to the assistant carries %s and the unchanged state', (_what, build, name, expected) => {
  for (const address of [own, `${own}?tenant=1`]) {
    const {searchParams} = new URL(build(address))
    expect([searchParams.get(name), searchParams.get('state'), searchParams.get('tenant')]).toEqual([expected, link.state, address === own ? null : '1'])
  }
})
