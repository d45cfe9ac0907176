import {toHex} from '#/platform/hex'
import {sha256} from '#/platform/sha256'

// A receiver shows all phones in the room what it plays. Episodes carry a mark there, by which the phones of one user recognize their own. It tells
// others neither who the user is, nor that two episodes are from the same one.

/**
 * When the episode was loaded on the receiver, and from when the newest position was that the phone knew then. In milliseconds, by the server's clock.
 */
type Loaded = {at: number; knownAt: number}

export async function createMark(userID: string, {at, knownAt}: Loaded): Promise<string> {
  return `${at}-${knownAt}-${toHex(await sha256(new TextEncoder().encode(`${at} ${userID}`)))}`
}

/** Versions that sent no mark count as the oldest. */
export function readMark(mark = '0'): Loaded {
  const [at = 0, knownAt = 0] = mark.split('-').map(Number)
  return {at, knownAt}
}

export const isMarkOf = async (userID: string, mark: string): Promise<boolean> => mark === (await createMark(userID, readMark(mark)))
