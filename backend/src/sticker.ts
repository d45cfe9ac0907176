import {escapeMarkup, letter} from './artwork/lettering.ts'
import {type Face, familyOf, widthOf} from './artwork/typeface.ts'
import {ownEntry} from './ownEntry.ts'

// Renders share stickers. The URL describes a background picture and the layers over it.

export const [STICKER_WIDTH, STICKER_HEIGHT] = [1080, 1920]

type Artwork = {
  /** The SVG for a URL on this server. Other URLs are never fetched. */
  drawingAt(address: string): string | undefined
  /** A show's title as artwork shows it. */
  lettered(title: string): string
}

type Layer = {
  options: Map<string, string>
  colour: string
  background?: string
  text?: string
  font: string
  size: number
  underlined: boolean
  image?: string
}

const fonts: Record<string, Face> = {
  'sticker-bold': 'grotesque',
  'sticker-heavy': 'grotesque',
  'sticker-display': 'gothic',
  'sticker-label': 'label',
  'sticker-regular': 'text',
}

/** Parses a layer such as "g_center,l_text:Fonts:sticker-bold.otf_80:1%252C234,co_rgb:04B7BE,x_170". Ignores unknown options. */
function parse(segment: string): Layer | undefined {
  const layer: Layer = {options: new Map(), colour: '#000000', font: '', size: 40, underlined: false}
  for (const part of segment.split(',')) {
    const [, name = '', value = ''] = /^([a-z]+)_(.*)$/s.exec(part) ?? []
    if (name === 'co') layer.colour = colourOf(value)
    else if (name === 'b') layer.background = colourOf(value)
    else if (name === 'l' && value.startsWith('fetch:')) layer.image = Buffer.from(value.slice('fetch:'.length), 'base64').toString()
    else if (name === 'l' && value.startsWith('text:')) Object.assign(layer, parseText(value.slice('text:'.length)))
    else if (name) layer.options.set(name, value)
  }
  return layer.text !== undefined || layer.image ? layer : undefined
}

function parseText(value: string): Pick<Layer, 'text' | 'font' | 'size' | 'underlined'> {
  const at = value.lastIndexOf(':')
  const [, font = '', size = '40', style = ''] = /([^:]+?)\.[a-z]+_(\d+)(.*)$/.exec(value.slice(0, at)) ?? []
  return {text: unescapeTwice(value.slice(at + 1)), font, size: Math.min(Number(size), 400), underlined: style.includes('underline')}
}

const colourOf = (value: string) => `#${/^rgb:([\da-f]{6})$/i.exec(value)?.[1] ?? '000000'}`

/** Commas, slashes and percent signs of a text are escaped twice. */
function unescapeTwice(text: string): string {
  try {
    return decodeURIComponent(decodeURIComponent(text))
  } catch {
    return text // a "%" in a text that was escaped only once
  }
}

/** The SVG of a layer and its size, with the origin at the top left. */
function contentOf(layer: Layer, artwork: Artwork): {width: number; height: number; content: string} | undefined {
  const [width, height] = [Number(layer.options.get('w') ?? 0), Number(layer.options.get('h') ?? 0)]
  if (layer.image) {
    const drawing = artwork.drawingAt(layer.image)
    if (!drawing) return undefined
    const [across, down] = [width || height || 300, height || width || 300]
    return {width: across, height: down, content: drawing.replace(/<svg [^>]*?(viewBox="[^"]*")[^>]*>/, `<svg width="${across}" height="${down}" $1>`)}
  }
  const face = ownEntry(fonts, layer.font) ?? 'text'
  const text = artwork.lettered(layer.text ?? '')
  const natural = widthOf(text, face) * layer.size
  if (width && layer.options.get('c') === 'fit') {
    return {width, height: layer.size * 3, content: letter(text, {face, colour: layer.colour, x: 0, y: 0, width, height: layer.size * 3, largest: layer.size})}
  }
  const scale = width && natural > width ? width / natural : 1
  const size = layer.size * scale
  const [across, down] = [natural * scale, size * 0.74]
  const ground = layer.background
    ? `<rect x="${-size * 0.12}" y="${-size * 0.2}" width="${across + size * 0.24}" height="${down + size * 0.4}" fill="${layer.background}"/>`
    : ''
  const line = layer.underlined ? `<rect y="${down + size * 0.08}" width="${across}" height="${size * 0.05}" fill="${layer.colour}"/>` : ''
  return {
    width: across,
    height: down,
    content: `${ground}<text y="${down}" font-family="${familyOf(face)}" font-size="${size}" fill="${layer.colour}">${escapeMarkup(text)}</text>${line}`,
  }
}

function positionLayer(layer: Layer, artwork: Artwork): string {
  const rendered = contentOf(layer, artwork)
  if (!rendered) return ''
  const {width, height, content} = rendered
  const [x, y, angle] = ['x', 'y', 'a'].map(name => Number(layer.options.get(name) ?? 0) || 0) as [number, number, number]
  const turn = (angle * Math.PI) / 180
  // A rotated layer is positioned by its bounding box.
  const across = Math.abs(width * Math.cos(turn)) + Math.abs(height * Math.sin(turn))
  const down = Math.abs(width * Math.sin(turn)) + Math.abs(height * Math.cos(turn))
  const corner = layer.options.get('g') === 'north_west'
  const [centreX, centreY] = corner ? [x + across / 2, y + down / 2] : [STICKER_WIDTH / 2 + x, STICKER_HEIGHT / 2 + y]
  // The renderer throws for an image that is completely outside the canvas.
  const visible = Math.abs(centreX - STICKER_WIDTH / 2) < (STICKER_WIDTH + across) / 2 && Math.abs(centreY - STICKER_HEIGHT / 2) < (STICKER_HEIGHT + down) / 2
  if (!visible) return ''
  return `<g transform="translate(${centreX} ${centreY}) rotate(${angle}) translate(${-width / 2} ${-height / 2})">${content}</g>`
}

/** Later layers are on top. */
export function composeSticker(ground: string, segments: string[], artwork: Artwork): string {
  const layers = segments.flatMap(segment => parse(segment) ?? [])
  const rendered = layers.map((layer, index) => positionLayer(layer, artwork).replace(/(id="|url\(#)([\w-]+)/g, `$1layer${index}-$2`))
  return ground.replace('</svg>', `${rendered.join('')}</svg>`)
}
