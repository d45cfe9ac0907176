import {spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync, writeFileSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {Resvg} from '@resvg/resvg-js'
import {picture} from '../src/artwork/covers.ts'
import {letter} from '../src/artwork/lettering.ts'
import {palettes} from '../src/artwork/palettes.ts'
import {lanterns} from '../src/artwork/scenes/land.ts'
import {kiln, openWindow} from '../src/artwork/scenes/rooms.ts'
import {otterAndOwl} from '../src/artwork/scenes/signs.ts'
import {blend, box, type Chance, circle, each, ground, group, type Palette, swell} from '../src/artwork/shapes.ts'
import {steamer} from '../src/artwork/steamer.ts'
import {familyOf, fontFiles} from '../src/artwork/typeface.ts'
import {sound} from '../src/sound.ts'

// Generates the files in `assets/video`: all of them, or those named in the arguments (without extension). Needs ffmpeg
// (`apt-get install ffmpeg`). Run it with `npx tsx`.

type Film = {width: number; height: number; rate: number; seconds: number; draw(second: number): string}

const selected = process.argv.slice(2)
const isSelected = (name: string) => !selected.length || selected.includes(name)

const folder = fileURLToPath(new URL('../assets/video/', import.meta.url))

/** Renders each frame and pipes it to ffmpeg. */
async function film({width, height, rate, seconds, draw}: Film, options: string[]): Promise<void> {
  const input = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', `${width}x${height}`, '-r', String(rate), '-i', '-']
  const encoder = spawn('ffmpeg', ['-v', 'error', '-y', ...input, ...options], {cwd: folder, stdio: ['pipe', 'inherit', 'inherit']})
  const ended = once(encoder, 'exit')
  for (let frame = 0; frame < seconds * rate; frame++) {
    const renderer = new Resvg(draw(frame / rate), {fitTo: {mode: 'width', value: width}, font: {loadSystemFonts: false, fontFiles}})
    if (!encoder.stdin.write(renderer.render().pixels)) await once(encoder.stdin, 'drain')
  }
  encoder.stdin.end()
  const [code] = await ended
  if (code) throw new Error(`ffmpeg ended with ${code}`)
}

/** A ship at sea at night. */
function crossing(c: Palette, second: number, ship: number, [moon, height]: [number, number]): string {
  const roll = Math.sin(second * 0.9) * 1.3
  return `${blend('sky', c.deep, c.mid, 0, 760)}${ground('url(#sky)')}${each(26, i => circle(((i * 397) % 1800) + 10, 30 + ((i * 173) % 420), 2 + (i % 3), c.light, 'opacity=".7"'))}
    ${circle(moon, height, 110, c.extra)}
    ${group(steamer(c, Math.floor(second / 7) % 6), `translate(${ship} ${150 + Math.sin(second * 0.9) * 5}) rotate(${roll} 500 700)`)}
    ${swell(893, 12, 420, c.ground, (second * 16) % 420)}${swell(935, 13, 500, c.mid, 500 - ((second * 22) % 500))}${swell(985, 12, 460, c.deep, (second * 30) % 460)}`
}

const wide = (content: string) => picture(1778, 1000, content)
/** The square centre of the wide picture, for the cards of the home page. */
const middle = (content: string) => picture(1000, 1000, group(content, 'translate(-389 0)'))

function clock(second: number): string {
  const time = `${Math.floor(second / 60)}:${String(Math.floor(second % 60)).padStart(2, '0')}`
  return `<text x="80" y="190" font-family="${familyOf('gothic')}" font-size="170" fill="#fff">${time}</text>${box(80, 224, 330, 8, '#ffffff', 4, 'opacity=".3"')}${box(80, 224, Math.max(8, (330 * second) / 120), 8, '#ffffff', 4)}`
}

/** The ship crosses the picture while the moon passes. */
const voyage = (way: number, second: number) => crossing(palettes.harbour, second, 260 + way * 620, [1540 - way * 460, 620 - Math.sin(way * Math.PI) * 330])

const fade = (content: string, from: number, second: number) => `<g opacity="${Math.max(0, Math.min(1, (second - from) / 0.8))}">${content}</g>`

/** Replaces a scene's random numbers by a value that animates it. */
const always = (value: number): Chance =>
  Object.assign(() => value, {between: (from: number, to: number) => from + value * (to - from), pick: <T>([first]: readonly T[]) => first as T})

const sounds = mkdtempSync(join(tmpdir(), 'brimola-sounds-'))

/** Writes two minutes of music, which depends on the name. */
async function musicFile(name: string): Promise<string> {
  const file = join(sounds, `${name}.mp3`)
  const track = sound(name, 125, false)
  writeFileSync(file, await track.read(0, track.size - 1))
  return file
}
const music = await musicFile('film')

const h264 = ['-c:v', 'libx264', '-preset', 'veryslow', '-profile:v', 'main', '-level', '3.1', '-refs', '4', '-pix_fmt', 'yuv420p', '-sc_threshold', '0']
const aac = ['-c:a', 'aac', '-b:a', '16k', '-ar', '16000', '-ac', '1']

const ffmpeg = async (options: string[]) => {
  const [code] = await once(spawn('ffmpeg', ['-v', 'error', '-y', ...options], {cwd: folder, stdio: 'inherit'}), 'exit')
  if (code) throw new Error(`ffmpeg ended with ${code}`)
}

/**
 * Options for an HLS playlist and a single transport stream with all segments. The streams contain both video and audio, because some players
 * support nothing else. They all start at 1.4 seconds, and so do the subtitles.
 */
const stream = (name: string) =>
  ['-f', 'hls', '-hls_time', '4', '-hls_playlist_type', 'vod', '-hls_flags', 'single_file', '-hls_segment_filename'].concat(`${name}.m2ts`, `${name}.m3u8`)

for (const [name, width, height, quality] of [
  ['low', 320, 180, 33],
  ['mid', 640, 360, 37],
  ['high', 1280, 720, 40],
] as const) {
  if (!isSelected(name)) continue
  const draw = (second: number) => wide(voyage(second / 120, second) + clock(second))
  // Without B-frames, so that the first frame appears at once.
  const picture = [...h264, '-bf', '0', '-crf', String(quality), '-g', '20', '-keyint_min', '20']
  const sources = ['-i', music, '-map', '0:v', '-map', '1:a', '-t', '120']
  await film({width, height, rate: 5, seconds: 120, draw}, [...sources, ...picture, ...aac, ...stream(name)])
}
if (isSelected('sound-es')) await ffmpeg(['-i', await musicFile('film-es'), '-t', '120', ...aac, ...stream('sound-es')])
// The file for downloads.
if (isSelected('film')) await ffmpeg(['-i', 'high.m2ts', '-c', 'copy', '-bsf:a', 'aac_adtstoasc', '-movflags', '+faststart', 'film.mp4'])

const ferryTrailer = (second: number) => {
  const title = letter('The Long Ferry', {face: 'serif', colour: palettes.plum.light, x: 889, y: 90, width: 860, height: 170, align: 'middle'})
  return middle(crossing(palettes.plum, second, 250 + second * 20, [1120, 500 - second * 10]) + fade(title, 3, second))
}
const otterTrailer = (second: number) => {
  const c = palettes.meadow
  const wink = (second > 3 && second < 3.5) || (second > 6 && second < 6.4)
  const friends = group(otterAndOwl(c, always(wink ? 1 : 0)), `translate(${389} ${Math.max(0, 420 - second * 300)})`)
  const title = letter('Otter and Owl', {face: 'soft', colour: c.deep, x: 889, y: 80, width: 860, height: 150, align: 'middle'})
  return middle(ground(c.ground) + friends + fade(title, 2.2, second))
}
/** Lanterns rise and drift sideways. */
const lanternTrailer = (second: number) => {
  const c = palettes.lantern
  const sky = group(lanterns(c, always(0.5 + 0.5 * Math.sin(second * 0.8))) + box(-500, 1010, 3000, 200, c.deep), `translate(389 ${60 - second * 14})`)
  return middle(sky + fade(letter('Paper Lanterns', {face: 'serif', colour: c.light, x: 889, y: 80, width: 860, height: 170, align: 'middle'}), 2.6, second))
}
const kilnTrailer = (second: number) => {
  const c = palettes.clay
  const flames = group(kiln(c, always(0.5 + 1.3 * Math.sin(second * 5.3) * Math.cos(second * 1.7))), 'translate(389 0)')
  return middle(flames + fade(letter('Kiln', {face: 'gothic', colour: c.light, x: 889, y: 70, width: 860, height: 200, align: 'middle'}), 1.5, second))
}
for (const [show, draw] of [
  ['1001', ferryTrailer],
  ['1003', otterTrailer],
  ['1004', lanternTrailer],
  ['1007', kilnTrailer],
] as const) {
  if (!isSelected(`trailer-${show}`)) continue
  const sources = ['-i', music, '-map', '0:v', '-map', '1:a', '-t', '8']
  await film({width: 640, height: 640, rate: 15, seconds: 8, draw}, [
    ...sources,
    ...h264,
    '-crf',
    '33',
    ...aac,
    '-movflags',
    '+faststart',
    `trailer-${show}.mp4`,
  ])
}

const curtain = (second: number) => picture(1000, 1000, openWindow(palettes.peach, always(0.5 + 0.5 * Math.sin((second / 4) * 2 * Math.PI))))
const webp = ['-c:v', 'libwebp_anim', '-loop', '0', '-quality', '62', '-compression_level', '6', 'moving-1006.webp']
if (isSelected('moving-1006')) await film({width: 700, height: 700, rate: 12, seconds: 4, draw: curtain}, webp)
rmSync(sounds, {recursive: true})
