/** All keys that are ever stored here: a new installation clears the store by this list. */
export const PROTECTED_NAMES = [
  'brimolaCachedUser',
  'userPool.accessToken',
  'userPool.idToken',
  'userPool.refreshToken',
  'userPool.identityId',
  'installation',
  // Written by earlier versions.
  'userPool.clockDrift',
  'userPool.signInDetails',
  'userPool.LastAuthUser',
] as const
export type ProtectedName = (typeof PROTECTED_NAMES)[number]

export type ProtectedStore = {
  read(name: ProtectedName): Promise<string | null>
  write(name: ProtectedName, text: string): Promise<void>
  remove(name: ProtectedName): Promise<void>
}
