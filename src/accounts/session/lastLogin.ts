import {error, errorText, warn} from '#/core/logger/logger'
import {LAST_LOGIN_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {removeSpaces} from '#/core/text'
import {timeout} from '#/core/timeout'
import {getFederatedIdentities} from '#/data/api/identity'
import {getCurrentUser} from '#/data/session/currentUser'
import {EMAIL, federatedAnd3pMapping, type ThirdPartyName} from './onboardingTexts'

const IDENTITIES_TIMEOUT_MS = 3000

/** Shown on the sign-in options: how the user signed in last time. */
export type LastLoginMessage = {type: ThirdPartyName; message: string} | {type: typeof EMAIL; message: string; email: string}

/** "a*****l@example.com". Always five asterisks, so that they don't reveal the length. */
export function maskEmail(email: string): string {
  const [name = '', domain, ...rest] = email.split('@')
  if (domain === undefined || rest.length > 0) return email
  return name.length < 4 ? `*****@${domain}` : `${name.at(0)}*****${name.at(-1)}@${domain}`
}

export async function saveLastLoginMessage({thirdPartyNameParam, email}: {thirdPartyNameParam?: ThirdPartyName; email?: string}): Promise<void> {
  const address = removeSpaces(email)
  if (!thirdPartyNameParam && !address) return warn('User signed in, but did not set last login info')
  const lastLogin: LastLoginMessage = thirdPartyNameParam
    ? {type: thirdPartyNameParam, message: `Last logged in with ${thirdPartyNameParam}`}
    : {type: EMAIL, message: `Last Log In: ${maskEmail(address)}`, email: address}
  await setAsyncStorageItem(LAST_LOGIN_KEY, lastLogin)
}

/** Saves the message at sign-out if the sign-in has not. Has a timeout: a slow network must not block the sign-out. */
export async function saveFallBackLastLoginMessage(): Promise<void> {
  try {
    if (await getAsyncStorageItem(LAST_LOGIN_KEY)) return
    const identities = await timeout({timeoutValue: IDENTITIES_TIMEOUT_MS, callback: getFederatedIdentities})
    if (typeof identities === 'string') throw new Error(identities)
    const provider = identities?.[0]?.provider
    const thirdPartyNameParam = provider && federatedAnd3pMapping[provider]
    const email = getCurrentUser()?.attributes?.email
    if (thirdPartyNameParam) await saveLastLoginMessage({thirdPartyNameParam})
    else if (email) await saveLastLoginMessage({email})
  } catch (failure) {
    error('saveFallBackLastLoginMessage', {error: errorText(failure)})
  }
}
