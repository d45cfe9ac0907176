import {readFileSync} from 'node:fs'
import {hash} from './artwork/shapes.ts'
import type {Bytes} from './bytes.ts'

// Episodes are joined from fourteen short clips, so none of them lies on disk. Every frame has the same size: any part is arithmetic.

const FRAME = 108
const FRAME_SECONDS = 0.036
const CLIP = 278 * FRAME
const [ONE_BELL, TWO_BELLS] = [12, 13]

let loaded: Buffer | undefined

function clip(number: number): Buffer {
  loaded ??= readFileSync(new URL('../assets/clips.bin', import.meta.url))
  return loaded.subarray(number * CLIP, (number + 1) * CLIP)
}

/** A bell each minute, two each tenth. */
function pick(id: string, place: number): number {
  if (place && place % 6 === 0) return place % 60 ? ONE_BELL : TWO_BELLS
  return hash(id + place) % 12
}

/** The free feed begins with a promotion, one clip long; after it the music is the same. */
export function sound(id: string, seconds: number, promotion: boolean): Bytes {
  const before = promotion ? 1 : 0
  const size = Math.round(seconds / FRAME_SECONDS) * FRAME + before * CLIP
  const read = (from: number, to: number) => {
    const parts: Buffer[] = []
    for (let at = from; at <= to; ) {
      const place = Math.floor(at / CLIP) - before
      const offset = at % CLIP
      const part = clip(place < 0 ? TWO_BELLS : pick(id, place)).subarray(offset, offset + to - at + 1)
      parts.push(part)
      at += part.length
    }
    return Buffer.concat(parts)
  }
  return {type: 'audio/mpeg', size, read}
}
