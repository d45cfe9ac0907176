import {warn} from '#/core/logger/logger'
import {LAST_LOGIN_KEY} from '#/core/storage/keys'
import {setAsyncStorageItem} from '#/core/storage/storage'
import {removeSpaces} from '#/core/text'
import {EMAIL, type ThirdPartyName} from './onboardingTexts'

/** Reminds the listener of the last way in, on the screen with the sign-in options. */
export type LastLoginMessage = {type: ThirdPartyName | typeof EMAIL; message: string; email?: string}

/** "a*****l@example.com". The number of asterisks says nothing about the address. */
export function maskEmail(email: string): string {
  const [name = '', domain, ...rest] = email.split('@')
  if (domain === undefined || rest.length > 0) return email
  return name.length < 4 ? `*****@${domain}` : `${name.at(0)}*****${name.at(-1)}@${domain}`
}

export async function saveLastLoginMessage({thirdPartyNameParam, email}: {thirdPartyNameParam?: ThirdPartyName; email?: string}): Promise<void> {
  const address = removeSpaces(email)
  if (!thirdPartyNameParam && !address) return warn('User signed in, but did not set last login info')
  const lastLogin: LastLoginMessage = {
    ...(thirdPartyNameParam
      ? {type: thirdPartyNameParam, message: `Last logged in with ${thirdPartyNameParam}`}
      : {type: EMAIL, message: `Last Log In: ${maskEmail(address)}`}),
    ...(address && {email: address}),
  }
  await setAsyncStorageItem(LAST_LOGIN_KEY, lastLogin)
}
