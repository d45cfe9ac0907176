/*
 * Locates the artwork's font files in the installed packages and measures text from the fonts
 * themselves, without drawing it. `fontFiles` goes to the renderer, while `widthOf` adds up
 * character widths at font size 1, so a caller multiplies by its font size. The first measurement
 * in a face parses its file; `measured` then keeps the resulting function for the life of the
 * process.
 */
import {readFileSync} from 'node:fs'
import {createRequire} from 'node:module'

const packages = createRequire(import.meta.url)
const font = (path: string) => packages.resolve(`@expo-google-fonts/${path}.ttf`)

/** Artwork uses only these fonts, not those of the system, so that it looks the same on every machine. */
const faces = {
  serif: {family: 'DM Serif Display', file: font('dm-serif-display/400Regular/DMSerifDisplay_400Regular')},
  soft: {family: 'Fraunces', file: font('fraunces/600SemiBold/Fraunces_600SemiBold')},
  grotesque: {family: 'Bricolage Grotesque', file: font('bricolage-grotesque/800ExtraBold/BricolageGrotesque_800ExtraBold')},
  gothic: {family: 'League Gothic', file: font('league-gothic/400Regular/LeagueGothic_400Regular')},
  label: {family: 'Roboto Condensed', file: font('roboto-condensed/700Bold/RobotoCondensed_700Bold')},
  text: {family: 'Roboto', file: font('roboto/500Medium/Roboto_500Medium')},
}
export type Face = keyof typeof faces

/** Fallback fonts for scripts that the fonts above lack. */
const scripts = [
  font('dela-gothic-one/400Regular/DelaGothicOne_400Regular'), // Japanese
  font('black-han-sans/400Regular/BlackHanSans_400Regular'), // Korean
  font('rozha-one/RozhaOne_400Regular'), // Hindi
]

export const fontFiles = [...Object.values(faces).map(face => face.file), ...scripts]
export const familyOf = (face: Face) => faces[face].family

/** East Asian characters are as wide as they are high. */
const isSquare = (code: number) => (code >= 0x2e80 && code < 0xd800) || (code >= 0xf900 && code < 0xfff0)

/** The width of a text at font size 1. */
export function widthOf(text: string, face: Face): number {
  const advance = advances(face)
  let width = 0
  // Goes by code point, so a character outside the basic plane counts once, not as two surrogates.
  for (const letter of text) {
    const code = letter.codePointAt(0) ?? 32
    width += isSquare(code) ? 1 : advance(code)
  }
  return width
}

const measured = new Map<Face, (code: number) => number>()

function advances(face: Face): (code: number) => number {
  const cached = measured.get(face)
  if (cached) return cached
  const advance = readAdvances(readFileSync(faces[face].file))
  measured.set(face, advance)
  return advance
}

/** Reads the character widths from a TrueType file: `cmap` maps characters to glyphs, `hmtx` glyphs to widths. */
function readAdvances(font: Buffer): (code: number) => number {
  const table = (tag: string) => {
    for (let entry = 12; entry < 12 + font.readUInt16BE(4) * 16; entry += 16)
      if (font.toString('latin1', entry, entry + 4) === tag) return font.readUInt32BE(entry + 8)
    throw new Error(`The font has no table ${tag}`)
  }
  const unitsPerEm = font.readUInt16BE(table('head') + 18)
  const lastMetric = font.readUInt16BE(table('hhea') + 34) - 1
  const hmtx = table('hmtx')
  const cmap = table('cmap')
  const glyphs = new Map<number, number>()
  for (let entry = cmap + 4; entry < cmap + 4 + font.readUInt16BE(cmap + 2) * 8; entry += 8) {
    const subtable = cmap + font.readUInt32BE(entry + 4)
    // Other subtable formats are skipped, so characters that they alone cover get the width of
    // glyph 0.
    if (font.readUInt16BE(subtable) === 4) readSegments(font, subtable, glyphs)
  }
  // Characters without a glyph take the width of glyph 0. Glyphs past the last metric share its
  // width, as `hmtx` leaves out repeated ones. A width of 500 at 1000 units per em gives 0.5.
  return code => font.readUInt16BE(hmtx + Math.min(glyphs.get(code) ?? 0, lastMetric) * 4) / unitsPerEm
}

function readSegments(font: Buffer, subtable: number, glyphs: Map<number, number>): void {
  const size = font.readUInt16BE(subtable + 6)
  const ends = subtable + 14
  // Two bytes of padding separate the ends from the starts. `size` is twice the number of
  // segments, so it is also the length in bytes of each parallel array.
  const starts = ends + size + 2
  for (let segment = 0; segment < size; segment += 2) {
    const start = font.readUInt16BE(starts + segment)
    const end = font.readUInt16BE(ends + segment)
    const delta = font.readUInt16BE(starts + size + segment)
    const offsetAt = starts + size * 2 + segment
    const offset = font.readUInt16BE(offsetAt)
    for (let code = start; code <= end && code < 0xffff; code++) {
      // A non-zero offset counts from its own position in the file, not from the start of the
      // table.
      const glyph = offset === 0 ? code : font.readUInt16BE(offsetAt + offset + (code - start) * 2)
      // Deltas are added modulo 65536, which makes negative ones work: code 65 with delta 0xffe3
      // (-29) gives glyph 36.
      if (glyph) glyphs.set(code, (glyph + delta) & 0xffff)
    }
  }
}
