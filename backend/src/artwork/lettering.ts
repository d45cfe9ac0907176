import {type Face, familyOf, widthOf} from './typeface.ts'

type Lettering = {
  face: Face
  colour: string
  x: number
  y: number
  width: number
  /** The maximum height of all lines together. */
  height: number
  align?: 'start' | 'middle'
  /** Whether `y` is the top of the first line or the baseline of the last one. */
  from?: 'top' | 'bottom'
  largest?: number
}

const capitals = new Set<Face>(['gothic', 'label'])
const leading: Record<Face, number> = {serif: 0.98, soft: 1, grotesque: 0.94, gothic: 0.9, label: 1.1, text: 1.2}
/** Cap height at font size 1. */
const capitalHeight: Record<Face, number> = {serif: 0.67, soft: 0.7, grotesque: 0.7, gothic: 0.72, label: 0.71, text: 0.71}

/** Renders a text as large as it fits, with the best number of lines. */
export function letter(text: string, options: Lettering): string {
  const {face, colour, x, y, width, height, align = 'start', from = 'top', largest = 400} = options
  const words = (capitals.has(face) ? text.toUpperCase() : text).split(' ')
  let best = {size: 0, lines: [words.join(' ')]}
  for (let count = 1; count <= Math.min(words.length, 5); count++) {
    const lines = breakEvenly(words, count, face)
    const widest = Math.max(...lines.map(line => widthOf(line, face)))
    const size = Math.min(largest, width / widest, height / (leading[face] * (lines.length - 1) + capitalHeight[face]))
    if (size > best.size * 1.02) best = {size, lines}
  }
  const step = best.size * leading[face]
  const first = from === 'top' ? y + best.size * capitalHeight[face] : y - step * (best.lines.length - 1)
  return best.lines
    .map(
      (line, index) =>
        `<text x="${x}" y="${(first + index * step).toFixed(1)}" font-family="${familyOf(face)}" font-size="${best.size.toFixed(1)}" fill="${colour}" text-anchor="${align}">${escapeMarkup(line)}</text>`,
    )
    .join('')
}

/** Breaks the words into lines so that the longest line is as short as possible. */
function breakEvenly(words: string[], count: number, face: Face): string[] {
  if (count === 1) return [words.join(' ')]
  let best: string[] = []
  let shortest = Number.POSITIVE_INFINITY
  for (let cut = 1; cut <= words.length - count + 1; cut++) {
    const lines = [words.slice(0, cut).join(' '), ...breakEvenly(words.slice(cut), count - 1, face)]
    const longest = Math.max(...lines.map(line => widthOf(line, face)))
    if (longest < shortest) [shortest, best] = [longest, lines]
  }
  return best
}

export const escapeMarkup = (text: string) => text.replace(/[&<>"]/g, sign => `&#${sign.charCodeAt(0)};`)
