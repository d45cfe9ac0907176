/*
 * Plays the voice assistant in an account-linking round trip. `/assistant` shows a link that asks
 * for authorization; the callback then redeems the code it receives and shows the result beside
 * the returned parameters. Nothing is kept between the two requests: the callback page works from
 * its query alone.
 */
import {redeemAuthorizationCode} from './access.ts'
import {escapeMarkup} from './artwork/lettering.ts'
import type {Service} from './http.ts'
import {makeLink} from './links.ts'
import {sendPage} from './page.ts'
import {settings} from './settings.ts'

// The voice assistant's side of account linking (OAuth): it opens the application and receives the redirect.

const SHOWN = ['code', 'state', 'error', 'source'] as const

export const assistant: Service = call => {
  if (call.method !== 'GET') return false
  if (call.url.pathname === '/assistant') {
    const link = makeLink(
      {
        $deeplink_path: '/authorize',
        redirect_uri: `${settings.publicUrl}/assistant/callback`,
        client_id: 'assistant-local',
        scope: 'profile listening',
        // Special characters, since the state must come back unchanged.
        state: 'kitchen&speaker=1+1%20%',
      },
      'assistant',
    )
    sendPage(call, 'Voice assistant', {body: `<p>Play your podcasts in the kitchen: link your account first.</p><p><a href="${link}">Link Brimola</a></p>`})
    return true
  }
  if (call.url.pathname !== '/assistant/callback') return false
  const {searchParams} = call.url
  // Parameters come from the URL, so they are escaped before they enter the markup; an absent one
  // shows as empty.
  const rows = SHOWN.map(name => `<dt>${name}</dt><dd id="${name}">${escapeMarkup(searchParams.get(name) ?? '')}</dd>`)
  // A redirect that carries an error has no code, and the empty string is then tried.
  const genuine = redeemAuthorizationCode(searchParams.get('code') ?? '')
  sendPage(call, genuine ? 'Your account is linked' : 'Your account is not linked', {
    body: `<dl>${rows.join('')}<dt>genuine</dt><dd id="genuine">${genuine ? 'yes' : 'no'}</dd></dl>`,
  })
  return true
}
