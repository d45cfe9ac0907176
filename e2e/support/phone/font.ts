import {readFileSync} from 'node:fs'
import {createRequire} from 'node:module'

const find = createRequire(import.meta.url).resolve

/** Font metrics from a TrueType file, relative to the font size. */
export class Font {
  readonly ascent: number
  readonly descent: number
  readonly family: string
  readonly weight: number
  private readonly widths: Float64Array
  private readonly glyphs = new Map<number, number>()

  constructor(readonly file: string) {
    const data = readFileSync(file)
    const tables = new Map<string, number>()
    for (let entry = 0; entry < data.readUInt16BE(4); entry++) {
      const at = 12 + entry * 16
      tables.set(data.toString('latin1', at, at + 4), data.readUInt32BE(at + 8))
    }
    const table = (name: string) => {
      const at = tables.get(name)
      if (at === undefined) throw new Error(`The font ${file} has no table "${name}".`)
      return at
    }
    const em = data.readUInt16BE(table('head') + 18)
    const lines = table('hhea')
    this.ascent = data.readInt16BE(lines + 4) / em
    this.descent = -data.readInt16BE(lines + 6) / em
    const count = data.readUInt16BE(lines + 34)
    const metrics = table('hmtx')
    this.widths = Float64Array.from({length: count}, (_, glyph) => data.readUInt16BE(metrics + glyph * 4) / em)
    this.weight = data.readUInt16BE(table('OS/2') + 4)
    this.family = familyOf(data, table('name'))
    this.readCharacters(data, table('cmap'))
  }

  private readCharacters(data: Buffer, cmap: number): void {
    for (let entry = 0; entry < data.readUInt16BE(cmap + 2); entry++) {
      const map = cmap + data.readUInt32BE(cmap + 8 + entry * 8)
      if (data.readUInt16BE(map) !== 4) continue
      const size = data.readUInt16BE(map + 6) // twice the number of segments
      for (let segment = 0; segment < size; segment += 2) {
        const end = data.readUInt16BE(map + 14 + segment)
        const start = data.readUInt16BE(map + 16 + size + segment)
        const delta = data.readUInt16BE(map + 16 + size * 2 + segment)
        const offsetAt = map + 16 + size * 3 + segment
        const offset = data.readUInt16BE(offsetAt)
        for (let code = start; code <= end && code !== 0xffff; code++) {
          const glyph = offset === 0 ? code : data.readUInt16BE(offsetAt + offset + (code - start) * 2)
          if (glyph !== 0) this.glyphs.set(code, (glyph + delta) & 0xffff)
        }
      }
      return
    }
  }

  width(text: string, size: number, letterSpacing = 0): number {
    let width = 0
    for (const letter of text) {
      const glyph = this.glyphs.get(letter.codePointAt(0) ?? 0) ?? 0
      width += (this.widths[Math.min(glyph, this.widths.length - 1)] ?? 0) * size + letterSpacing
    }
    return width
  }
}

/** The font family from the name table. */
function familyOf(data: Buffer, names: number): string {
  const texts = names + data.readUInt16BE(names + 4)
  const found = new Map<number, string>()
  for (let entry = 0; entry < data.readUInt16BE(names + 2); entry++) {
    const at = names + 6 + entry * 12
    if (data.readUInt16BE(at) !== 3) continue // the Windows platform, whose names are UTF-16
    const start = texts + data.readUInt16BE(at + 10)
    const text = Buffer.from(data.subarray(start, start + data.readUInt16BE(at + 8))).swap16()
    found.set(data.readUInt16BE(at + 6), text.toString('utf16le'))
  }
  return found.get(16) ?? found.get(1) ?? ''
}

const loaded = new Map<string, Font>()
const fontOf = (file: string) => {
  const font = loaded.get(file) ?? new Font(file)
  loaded.set(file, font)
  return font
}

const system = (weight: number) =>
  find(
    `@expo-google-fonts/roboto/${weight >= 700 ? '700Bold/Roboto_700Bold' : weight >= 500 ? '500Medium/Roboto_500Medium' : '400Regular/Roboto_400Regular'}.ttf`,
  )

/** The fonts that the application has loaded. All other text uses the system font. */
export class Fonts {
  private readonly files = new Map<string, string>()

  add(name: string, file: string): void {
    this.files.set(name, file)
  }

  get names(): string[] {
    return [...this.files.keys()]
  }

  get(name?: string, weight: string | number = 400): Font {
    return fontOf((name && this.files.get(name)) || system(weight === 'bold' ? 700 : Number(weight) || 400))
  }
}
