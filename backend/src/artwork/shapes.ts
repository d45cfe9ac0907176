// SVG primitives for all artwork, on a canvas of 1000 × 1000.

export type Palette = {ground: string; deep: string; mid: string; accent: string; light: string; extra: string}

/** Artwork without its title. `chance` varies the picture between the episodes of a show. */
export type Scene = (colours: Palette, chance: Chance) => string

/**
 * Numbers are rounded, but fill and more enter the markup as they are, so more must hold complete
 * attributes.
 */
export const circle = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${n(x)}" cy="${n(y)}" r="${n(radius)}" fill="${fill}" ${more}/>`
export const ellipse = (x: number, y: number, across: number, down: number, fill: string, more = '') =>
  `<ellipse cx="${n(x)}" cy="${n(y)}" rx="${n(across)}" ry="${n(down)}" fill="${fill}" ${more}/>`
/**
 * The corner comes before more, so a caller with extra attributes has to pass a corner, if only 0.
 */
export const box = (x: number, y: number, width: number, height: number, fill: string, corner = 0, more = '') =>
  `<rect x="${n(x)}" y="${n(y)}" width="${n(width)}" height="${n(height)}" fill="${fill}" rx="${n(corner)}" ${more}/>`
/**
 * The path text is not rounded here, unlike the numbers of the other primitives.
 */
export const shape = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`
export const stroke = (d: string, colour: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${n(width)}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`
/**
 * The line straddles the radius: 720 with a width of 104 covers 668 to 772.
 */
export const ring = (x: number, y: number, radius: number, colour: string, width: number, more = '') =>
  `<circle cx="${n(x)}" cy="${n(y)}" r="${n(radius)}" fill="none" stroke="${colour}" stroke-width="${n(width)}" ${more}/>`
export const group = (content: string, transform: string, more = '') => `<g transform="${transform}" ${more}>${content}</g>`
/**
 * Reaches well past the canvas on all sides, so a wider view still has a background.
 */
export const ground = (fill: string) => box(-500, -500, 3000, 2000, fill)
/**
 * A count of 0 gives an empty string.
 */
export const each = (count: number, draw: (index: number) => string) => Array.from({length: count}, (_, index) => draw(index)).join('')
export const eachOf = (sizes: number[], draw: (size: number, index: number) => string) => sizes.map(draw).join('')

/** A vertical gradient, used as `url(#id)`. */
export const blend = (id: string, from: string, to: string, y = 0, height = 1000) =>
  `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" x1="0" y1="${y}" x2="0" y2="${y + height}"><stop offset="0" stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

/** Water or hills: everything below a wavy line. */
export function swell(y: number, height: number, length: number, fill: string, shift = 0, more = ''): string {
  // A positive shift moves the start further left, so the left side stays covered.
  let d = `M${n(-500 - shift)} ${n(y)}`
  // Each pass adds one full wave, a crest and then a trough. The length must be above 0, or x
  // never reaches 2000 and the loop doesn't end. The curve reaches only three quarters of the
  // given height: 20 rises 15.
  for (let x = -500 - shift; x < 2000; x += length)
    d += `C${n(x + length * 0.25)} ${n(y - height)} ${n(x + length * 0.25)} ${n(y - height)} ${n(x + length / 2)} ${n(y)}S${n(x + length * 0.75)} ${n(y + height)} ${n(x + length)} ${n(y)}`
  return shape(`${d}V1500H-500Z`, fill, more)
}

export type Chance = {(): number; between(from: number, to: number): number; pick<T>(list: readonly T[]): T}

/** A seeded random number generator: the same text always produces the same numbers. */
export function chance(seed: string): Chance {
  let state = hash(seed)
  const next = () => {
    // The bitwise or keeps the state a 32-bit integer.
    state = (state + 0x6d2b79f5) | 0
    // Math.imul keeps the low 32 bits, which ordinary multiplication would lose to rounding.
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    // The unsigned result is divided by 2 to the power of 32, so it can be 0 but never 1, and pick
    // stays inside its list.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296
  }
  // All three ways of drawing advance one state, so the order of calls matters.
  return Object.assign(next, {
    between: (from: number, to: number) => from + next() * (to - from),
    // An empty list gives undefined despite the type.
    pick: <T>(list: readonly T[]) => list[Math.floor(next() * list.length)] as T,
  })
}

export function hash(text: string): number {
  let value = 2166136261
  // Walks whole code points, so an emoji outside the basic range counts once.
  for (const letter of text) value = Math.imul(value ^ (letter.codePointAt(0) ?? 0), 16777619)
  return value >>> 0
}

/**
 * One decimal keeps the markup short: 92.16 becomes 92.2.
 */
const n = (value: number) => Math.round(value * 10) / 10
