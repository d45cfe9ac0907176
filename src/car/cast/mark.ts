import {toHex} from '#/platform/hex'
import {sha256} from '#/platform/sha256'

// A receiver shows all phones in the room what it plays. Episodes carry a mark there, by which the phones of one user recognize their own. It tells
// others neither who the user is, nor that two episodes are from the same one.

/** When and at which second the episode was loaded on the receiver. `at` is in milliseconds, by the server's clock. */
export type LoadedFrom = {at: number; second: number}

export async function createMark(userID: string, {at, second}: LoadedFrom): Promise<string> {
  return `${at}-${second}-${toHex(await sha256(new TextEncoder().encode(`${at} ${userID}`)))}`
}

/** Versions that sent no mark count as the oldest. */
export function readMark(mark = '0'): LoadedFrom {
  const [at = 0, second = 0] = mark.split('-').map(Number)
  return {at, second}
}

export const isMarkOf = async (userID: string, mark: string): Promise<boolean> => mark === (await createMark(userID, readMark(mark)))
