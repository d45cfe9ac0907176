import {error, errorText, info, warn} from '#/core/logger/logger'
import {getFederatedIdentities, linkAccount} from '#/data/api/identity'
import type {IdentityProvider} from '#/data/content/records'
import type {AppThunk} from '#/data/store/rootReducer'
import {setLinkProcessing} from '#/data/store/slices/thirdParty'
import {federatedAnd3pMapping, LinkStatus, type ThirdPartyName} from './onboardingTexts'

/** The server's status, the provider that is already linked (by its back-end name), or null after an error. */
export type LinkOutcome = {status: (typeof LinkStatus)[keyof typeof LinkStatus]} | {linkedProvider: IdentityProvider} | null

type Link = {identityToken: string; linkedProvider: ThirdPartyName}

/** A request can succeed although its response is lost, so check the account itself. Null if that fails too. */
export const readLinkedIdentities = () => getFederatedIdentities().catch(() => null)

/** Links a provider's identity to the signed-in account, which can have only one. Never rejects. */
export const onLinkAccountHandler =
  ({identityToken, linkedProvider}: Link): AppThunk<Promise<LinkOutcome>> =>
  async dispatch => {
    dispatch(setLinkProcessing(true))
    try {
      const identities = await getFederatedIdentities()
      if (!identities) throw new Error('There is no list of linked identities')
      const linked = identities[0]?.provider
      if (linked) {
        warn(`onLinkAccountHandler :: ${linkedProvider}, account already has a linked provider ${linked}`)
        return {linkedProvider: linked}
      }
      const {data} = await linkAccount({federatedToken: identityToken, provider: federatedAnd3pMapping[linkedProvider]})
      const status = data.linkFederatedIdentity?.status
      info('linkAccount response status', {status})
      if (status && status in LinkStatus) return {status}
      if (status) error('onLinkAccountHandler :: linkAccount LinkStatus returned invalid status', {status, linkedProvider})
      else error('onLinkAccountHandler :: linkAccount returned no status', {linkedProvider})
    } catch (failure) {
      error('onLinkAccountHandler :: linkAccount returned error', {error: errorText(failure)})
      const identities = await readLinkedIdentities()
      if (identities?.[0]?.provider === federatedAnd3pMapping[linkedProvider]) return {status: LinkStatus.LINKED}
    } finally {
      dispatch(setLinkProcessing(false))
    }
    return null
  }
