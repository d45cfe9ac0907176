type Claims = Record<string, unknown>

/** What a token says, unchecked: whoever issued it answers for that. One that cannot be read claims nothing. */
export function claimsOf(token: string): Claims {
  try {
    const bytes = atob(token.split('.')[1]?.replaceAll('-', '+').replaceAll('_', '/') ?? '')
    return JSON.parse(decodeURIComponent(Array.from(bytes, byte => `%${byte.charCodeAt(0).toString(16).padStart(2, '0')}`).join('')))
  } catch {
    return {}
  }
}
