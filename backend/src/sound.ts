import {readFileSync} from 'node:fs'
import {hash} from './artwork/shapes.ts'
import type {Bytes} from './bytes.ts'

// Episodes are assembled on request from fourteen short MP3 clips. All frames have the same size, so any byte range can be computed.

const FRAME = 108
const FRAME_SECONDS = 0.036
const CLIP = 278 * FRAME
const [ONE_BELL, TWO_BELLS] = [12, 13]

let loaded: Buffer | undefined

function clip(number: number): Buffer {
  loaded ??= readFileSync(new URL('../assets/clips.bin', import.meta.url))
  return loaded.subarray(number * CLIP, (number + 1) * CLIP)
}

/** The clip at an index: a bell each minute, two bells every ten minutes, otherwise music. */
function clipAt(id: string, index: number): number {
  if (index && index % 6 === 0) return index % 60 ? ONE_BELL : TWO_BELLS
  return hash(id + index) % 12
}

/** The free feed starts with a promotion, which is one extra clip. The rest is the same. */
export function sound(id: string, seconds: number, promotion: boolean): Bytes {
  const extraClips = promotion ? 1 : 0
  const size = Math.round(seconds / FRAME_SECONDS) * FRAME + extraClips * CLIP
  const read = (from: number, to: number) => {
    const parts: Buffer[] = []
    for (let at = from; at <= to; ) {
      const index = Math.floor(at / CLIP) - extraClips
      const offset = at % CLIP
      const part = clip(index < 0 ? TWO_BELLS : clipAt(id, index)).subarray(offset, offset + to - at + 1)
      parts.push(part)
      at += part.length
    }
    return Buffer.concat(parts)
  }
  return {type: 'audio/mpeg', size, read}
}
