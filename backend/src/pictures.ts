/*
 * Finds or composes an SVG for a picture path and sends it as a PNG. `pictures` tells three kinds
 * of request apart: a resized picture, a sticker with layers, and a plain drawing. Each of them
 * obtains its SVG from the artwork modules and ends in `send`, which renders it at the wanted
 * width.
 */
import {brandPicture} from './artwork/brand.ts'
import {sendFile} from './bytes.ts'
import {renderPng} from './drawing.ts'
import {drawingOf, lettered} from './gallery.ts'
import {type Call, decoded, Refusal, type Service} from './http.ts'
import {settings} from './settings.ts'
import {composeSticker, STICKER_WIDTH} from './sticker.ts'

// Artwork, and the service that resizes it. It only renders our own pictures and never fetches outside URLs.

const LARGEST = 3000

const notFound = () => new Refusal(404, {message: 'There is no such picture.'})
const malformed = (message: string) => new Refusal(400, {message})

function sizeOf(text: string | undefined): number {
  // A missing or malformed number becomes NaN, which fails both comparisons, hence the negated
  // condition. Rounding comes first: 3000.4 passes as 3000, and 0.4 is refused as 0.
  const size = Math.round(Number(text))
  if (!(size > 0 && size <= LARGEST)) throw malformed(`A picture is between 1 and ${LARGEST} wide.`)
  return size
}

/** The SVG for a path on this server, with the width that the path requests. */
function ownDrawing(path: string): {svg: string; width?: number} | undefined {
  // Only paths below /art/ name a width. Other paths are tried as brand pictures and leave it
  // undefined.
  const [, kind = '', id = '', width] = /^\/art\/(\w+)\/([^/]+)\/(\d+)\.png$/.exec(path) ?? []
  const svg = kind ? drawingOf(kind, decoded(id)) : brandPicture(decoded(/^\/\w+\/image\/upload\/v1\/(.+)$/.exec(path)?.[1] ?? ''))
  return svg ? {svg, width: kind ? sizeOf(width) : undefined} : undefined
}

/** The SVG for a URL, which must be on this server. */
function drawingAt(address: string): string | undefined {
  return address.startsWith(`${settings.publicUrl}/`) ? ownDrawing(address.slice(settings.publicUrl.length))?.svg : undefined
}

const widthIn = (svg: string) => Number(/width="(\d+)"/.exec(svg)?.[1])

/** Crops the picture to another aspect ratio, like `object-fit: cover`. */
const reframe = (svg: string, width: number, height: number) =>
  svg.replace(/^<svg ([^>]*?)width="\d+" height="\d+"/, `<svg $1width="${width}" height="${height}" preserveAspectRatio="xMidYMid slice"`)

/**
 * Without a requested width, the picture is rendered at the width written in its SVG.
 */
async function send(call: Call, svg: string, width = widthIn(svg)): Promise<void> {
  await sendFile(call, await renderPng(svg, width), 'image/png', 'public, max-age=3600')
}

async function sendTransformed(call: Call, size: string, address: string): Promise<void> {
  const [, w, h] = /^w_([\d.]+)(?:,h_([\d.]+))?$/.exec(size) ?? []
  // Without a height the picture becomes square: "w_300" gives 300 by 300, "w_300,h_200" gives 300
  // by 200.
  const [width, height] = [sizeOf(w), sizeOf(h ?? w)]
  const svg = drawingAt(address)
  if (!svg) throw malformed('Only pictures of this server are transformed.')
  await send(call, reframe(svg, width, height), width)
}

async function sendSticker(call: Call, path: string): Promise<void> {
  // The last two segments after "v1/" name the ground, and what precedes them are the layers.
  // "a/b/v1/folder/name" gives the layers a and b on "folder/name".
  const [, layers = '', id = ''] = /^(.*?)\/?v1\/([^/]+\/[^/]+)$/.exec(path) ?? []
  const ground = brandPicture(decoded(id))
  if (!ground) throw notFound()
  await send(call, composeSticker(ground, layers.split('/'), {drawingAt, lettered}), STICKER_WIDTH)
}

export const pictures: Service = async call => {
  if (call.method !== 'GET' && call.method !== 'HEAD') return false
  const {rawPath} = call
  // Matches the undecoded path, so an escaped slash inside an ID doesn't split it. Decoding
  // follows later, part by part.
  const [, action, first = '', rest = ''] = /^\/\w+\/image\/(fetch|upload)\/([^/]+)\/(.+)$/.exec(rawPath) ?? []
  if (action === 'fetch') await sendTransformed(call, first, rest)
  else if (action && first === 'w_1080,h_1920') await sendSticker(call, rest)
  else if (action || rawPath.startsWith('/art/')) {
    // Reached by uploads only after the sticker size has been ruled out, since sticker paths have
    // the same beginning.
    const drawing = ownDrawing(rawPath)
    if (!drawing) throw notFound()
    await send(call, drawing.svg, drawing.width)
  } else return false
  return true
}
