/** Everything that is ever kept here: a new installation empties the store by these names. */
export const PROTECTED_NAMES = [
  'brimolaCachedUser',
  'userPool.accessToken',
  'userPool.idToken',
  'userPool.refreshToken',
  'userPool.identityId',
  'installation',
  // Earlier versions left these.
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
