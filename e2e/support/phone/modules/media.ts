import type {Phone} from '../phone'
import {request} from './network'

// What a native player finds out about a file or a stream.

export type Source = {uri?: string; headers?: Record<string, string>; metadata?: {title?: string; artist?: string; artwork?: string}} | null
export type Size = {width: number; height: number}
type Language = {language: string; label: string; name: string}
export type Media = {seconds: number; size?: Size; sounds: Language[]; subtitles: Language[]}

const KILOBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320] // MPEG-1 layer III
const KILOBITS_OF_LOWER_RATES = [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160]

/** The duration of an MP3 file with a constant bit rate. */
function secondsOfSound(head: Buffer, size: number): number {
  const start =
    head.toString('latin1', 0, 3) === 'ID3' ? 10 + ((head.readUInt8(6) << 21) | (head.readUInt8(7) << 14) | (head.readUInt8(8) << 7) | head.readUInt8(9)) : 0
  const isLower = ((head.readUInt8(start + 1) >> 3) & 3) !== 3
  const kilobits = (isLower ? KILOBITS_OF_LOWER_RATES : KILOBITS)[head.readUInt8(start + 2) >> 4] || 128
  return ((size - start) * 8) / (kilobits * 1000)
}

function secondsOfVideo(data: Buffer): number {
  const at = data.indexOf('mvhd')
  if (at < 0) return 0
  return data.readUInt8(at + 4) === 1
    ? Number(data.readBigUInt64BE(at + 28)) / data.readUInt32BE(at + 24)
    : data.readUInt32BE(at + 20) / data.readUInt32BE(at + 16)
}

/** From the last fields of the track headers, which are 0 for audio. */
function sizeOfVideo(data: Buffer): Size | undefined {
  for (let at = data.indexOf('tkhd'); at >= 0; at = data.indexOf('tkhd', at + 4)) {
    const end = at - 4 + data.readUInt32BE(at - 4)
    const [width, height] = [data.readUInt16BE(end - 8), data.readUInt16BE(end - 4)]
    if (height > 0) return {width, height}
  }
  return undefined
}

/** The audio or subtitle tracks of an HLS playlist. */
const languagesOf = (playlist: string, type: 'AUDIO' | 'SUBTITLES') =>
  [...playlist.matchAll(/^#EXT-X-MEDIA:TYPE=(\w+),.*NAME="(.*?)",LANGUAGE="(\w+)"/gm)].flatMap(([, kind, name = '', language = '']) =>
    kind === type ? {language, label: name, name} : [],
  )

export async function readMedia(phone: Phone, {uri = '', headers}: NonNullable<Source>): Promise<Media> {
  const response = uri.startsWith('file:') ? await phone.readFile(uri) : await request(phone, uri, {headers})
  if (!response.ok) throw new Error(`The server answered ${response.status}`)
  const data = Buffer.from(await response.arrayBuffer())
  const text = data.toString('latin1', 0, 7)
  const none = {sounds: [], subtitles: []}
  if (text.slice(4, 7) === 'fty') return {...none, seconds: secondsOfVideo(data), size: sizeOfVideo(data)}
  if (text !== '#EXTM3U') return {...none, seconds: secondsOfSound(data, data.length)}
  const playlist = data.toString()
  const lines = playlist.split('\n')
  const lengths = lines.flatMap(line => (line.startsWith('#EXTINF:') ? Number.parseFloat(line.slice(8)) : []))
  if (lengths.length > 0) return {...none, seconds: lengths.reduce((sum, length) => sum + length, 0)}
  const first = lines.find(line => line.trim() && !line.startsWith('#'))
  const {seconds} = first ? await readMedia(phone, {uri: new URL(first.trim(), response.url || uri).href, headers}) : {seconds: 0}
  const [, width, height] = /RESOLUTION=(\d+)x(\d+)/.exec(playlist) ?? []
  return {
    seconds,
    sounds: languagesOf(playlist, 'AUDIO'),
    subtitles: languagesOf(playlist, 'SUBTITLES'),
    ...(height && {size: {width: Number(width), height: Number(height)}}),
  }
}
