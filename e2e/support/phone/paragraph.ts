import type {Loose} from './engine'
import type {Font, Fonts} from './font'
import type {ShadowNode} from './tree'

type Piece = {text: string; font: Font; size: number; letterSpacing: number; lineHeight: number; color?: Loose; family?: string; underline: boolean}
export type Line = {pieces: (Piece & {x: number; width: number})[]; text: string; width: number; height: number; baseline: number}
export type Paragraph = {lines: Line[]; width: number; height: number}

const INHERITED = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'letterSpacing',
  'lineHeight',
  'color',
  'textTransform',
  'allowFontScaling',
  'maxFontSizeMultiplier',
  'textDecorationLine',
]

/** The font scale of a text or an input, from the user's text size and the limits of the component. */
export function textScale({allowFontScaling, maxFontSizeMultiplier: limit}: Loose, fontScale: number): number {
  if (allowFontScaling === false) return 1
  return limit >= 1 ? Math.min(fontScale, limit) : fontScale
}

/** The parts of a text, each with its own style. */
export function piecesOf(node: ShadowNode, fonts: Fonts, fontScale: number, above: Loose = {}): Piece[] {
  const style = {...above}
  for (const name of INHERITED) if (node.props[name] !== undefined && node.props[name] !== null) style[name] = node.props[name]
  return node.children.flatMap(child => {
    if (child.view !== 'RCTRawText') return piecesOf(child, fonts, fontScale, style)
    const scale = textScale(style, fontScale)
    const size = (style.fontSize ?? 14) * scale
    const text = String(child.props.text ?? '')
    const font = fonts.get(style.fontFamily, style.fontWeight)
    return {
      text: style.textTransform === 'uppercase' ? text.toUpperCase() : style.textTransform === 'lowercase' ? text.toLowerCase() : text,
      font,
      size,
      letterSpacing: (style.letterSpacing ?? 0) * scale,
      lineHeight: style.lineHeight ? style.lineHeight * scale : (font.ascent + font.descent) * size,
      color: style.color,
      family: style.fontFamily,
      underline: String(style.textDecorationLine ?? '').includes('underline'),
    }
  })
}

const shrunk = (pieces: Piece[], by: number) =>
  pieces.map(piece => ({...piece, size: piece.size * by, letterSpacing: piece.letterSpacing * by, lineHeight: piece.lineHeight * by}))

/** Breaks a text into lines, shrinks it if `adjustsFontSizeToFit` is set, and truncates it to `numberOfLines`. */
export function layOut(pieces: Piece[], width: number, props: Loose): Paragraph {
  const maxLines = props.numberOfLines > 0 ? props.numberOfLines : Number.POSITIVE_INFINITY
  let lines = breakLines(pieces, width)
  if (props.adjustsFontSizeToFit) {
    for (let by = 0.95; by >= (props.minimumFontScale || 0.1) && (lines.length > maxLines || lines.some(line => line.width > width)); by -= 0.05)
      lines = breakLines(shrunk(pieces, by), width)
  }
  if (lines.length > maxLines) lines = truncate(lines, maxLines, width)
  return {lines, width: Math.max(0, ...lines.map(line => line.width)), height: lines.reduce((height, line) => height + line.height, 0)}
}

function breakLines(pieces: Piece[], width: number): Line[] {
  const lines: Line[] = []
  let current: Line['pieces'] = []
  let x = 0
  const close = (ended: Piece) => {
    while (current.length > 0 && current.at(-1)?.text.trim() === '') current.pop()
    lines.push(lineOf(current, ended))
    current = []
    x = 0
  }
  for (const piece of pieces) {
    for (const word of piece.text.split(/(\n|\s+(?!\n))/)) {
      if (word === '') continue
      if (word === '\n') {
        close(piece)
        continue
      }
      const isSpace = word.trim() === ''
      let rest = word
      while (rest) {
        const long = piece.font.width(rest, piece.size, piece.letterSpacing)
        if (x + long <= width + 0.01 || isSpace) {
          if (!(isSpace && current.length === 0 && lines.length > 0)) current.push({...piece, text: rest, x, width: long})
          x += long
          break
        }
        if (x > 0) {
          close(piece)
          continue
        }
        // Breaks a word that is wider than the line.
        let letters = 1
        while (letters < rest.length - 1 && piece.font.width(rest.slice(0, letters + 1), piece.size, piece.letterSpacing) <= width) letters++
        const part = rest.slice(0, letters)
        current.push({...piece, text: part, x: 0, width: piece.font.width(part, piece.size, piece.letterSpacing)})
        rest = rest.slice(letters)
        if (rest) close(piece)
        else x = current.at(-1)?.width ?? 0
      }
    }
  }
  const last = pieces.at(-1)
  if (last && (current.length > 0 || lines.length === 0 || last.text.endsWith('\n'))) close(last)
  return lines
}

function lineOf(pieces: Line['pieces'], fallback: Piece): Line {
  const measured = pieces.length > 0 ? pieces : [fallback]
  const height = Math.max(...measured.map(piece => piece.lineHeight))
  const tallest = measured.reduce((largest, piece) => (piece.size > largest.size ? piece : largest))
  const letters = (tallest.font.ascent + tallest.font.descent) * tallest.size
  const end = pieces.at(-1)
  return {
    pieces,
    text: pieces.map(piece => piece.text).join(''),
    width: end ? end.x + end.width : 0,
    height,
    baseline: (height - letters) / 2 + tallest.font.ascent * tallest.size,
  }
}

function truncate(lines: Line[], maxLines: number, width: number): Line[] {
  const kept = lines.slice(0, maxLines)
  const last = kept.at(-1)
  const end = last?.pieces.at(-1)
  if (last && end) {
    let {text} = end
    const wide = () => end.font.width(`${text}…`, end.size, end.letterSpacing)
    while (text && end.x + wide() > width) text = text.slice(0, -1)
    end.text = `${text.trimEnd()}…`
    end.width = wide()
    last.width = end.x + end.width
    last.text = last.pieces.map(piece => piece.text).join('')
  }
  return kept
}
