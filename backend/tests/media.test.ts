/*
 * Checks the audio and video that the backend serves: byte ranges, the difference between the free
 * and plus feeds, the handling of paths, and the playlists of a video. `bytes` downloads content
 * where it has to be compared, while HEAD requests are enough for status and headers. The audio
 * tests share episode 1002045, whose plus file has 540,000 bytes.
 */
import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const bytes = async (path: string, range?: string) => Buffer.from(await (await backend.send(path, {headers: range ? {range} : {}})).arrayBuffer())
const CLIP = 30_024 // ten seconds of sound

test('a range of an episode equals that part of the whole file, even across clips', async () => {
  const whole = await bytes('/media/plus/1002045.mp3') // three minutes
  // Three minutes are 180,000 ms at 3 bytes per millisecond, which makes 540,000 bytes.
  expect(whole).toHaveLength(180_000 * 3)
  // Asks for bytes 29,524 to 60,548: the end of the first clip, the whole second and the start of
  // the third. The end of a range is inclusive but that of `subarray` is not, hence 501 below.
  const part = await bytes('/media/plus/1002045.mp3', `bytes=${CLIP - 500}-${2 * CLIP + 500}`)
  expect(part.equals(whole.subarray(CLIP - 500, 2 * CLIP + 501))).toBe(true)
})

test('the free feed equals the plus feed after a promotion', async () => {
  const [free, plus] = await Promise.all([bytes('/media/free/1002045.mp3'), bytes('/media/plus/1002045.mp3')])
  // The free file starts with one clip of promotion, and the plus file follows it byte for byte.
  expect(free.subarray(CLIP).equals(plus)).toBe(true)
})

// The last byte has index 539,999. An end beyond it is shortened, and `-10` means the last ten
// bytes, but a start at 540,000 matches nothing and gives 416. A reversed range or an unknown unit
// is ignored, so the whole file is returned with 200.
test.each([
  ['bytes=0-1', 206, 'bytes 0-1/540000', '2'],
  ['bytes=539990-', 206, 'bytes 539990-539999/540000', '10'],
  ['bytes=-10', 206, 'bytes 539990-539999/540000', '10'],
  ['bytes=539990-999999', 206, 'bytes 539990-539999/540000', '10'],
  ['bytes=540000-', 416, 'bytes */540000', '0'],
  ['bytes=9-2', 200, null, '540000'],
  ['lines=1-2', 200, null, '540000'],
])('a request for the range "%s" returns %i', async (range, status, contentRange, length) => {
  const response = await backend.send('/media/plus/1002045.mp3', {method: 'HEAD', headers: {range}})
  expect([response.status, response.headers.get('content-range'), response.headers.get('content-length')]).toEqual([status, contentRange, length])
})

test.each([
  ['/media/plus/1006002:1.mp3', 200],
  ['/media/plus/1006002%3A1.mp3', 200],
  ['/media/plus/1006006.mp3', 200],
  ['/media/free/1006006.mp3', 404], // only in the plus feed
  ['/media/plus/9999.mp3', 404],
  ['/media/trailer/..%2F..%2Fclips.mp4', 404],
  ['/media/plus/%zz.mp3', 400],
])('%s returns %i', async (path, status) => {
  expect((await backend.send(path, {method: 'HEAD'})).status).toBe(status)
})

test('a video has a playlist with a second audio track, subtitles and three qualities, and a single file for downloads', async () => {
  const playlist = await (await backend.send('/media/video/1006004.m3u8')).text()
  const parts = playlist.match(/1006004\/[\w-]+\.m3u8/g) ?? []
  const kinds = parts.map(async address => {
    const segments = await (await backend.send(`/media/video/${address}`)).text()
    // Takes the first line that consists of just a file name. Lines starting with `#` cannot
    // match, as the pattern does not allow that character.
    const file = /^[\w-]+\.\w+$/m.exec(segments)?.[0]
    return (await backend.send(`/media/video/1006004/${file}`, {method: 'HEAD'})).headers.get('content-type')
  })
  // `Promise.all` keeps the order of the playlist: the audio track, the subtitles, then the three
  // qualities.
  expect(await Promise.all(kinds)).toEqual(['video/mp2t', 'text/vtt; charset=utf-8', 'video/mp2t', 'video/mp2t', 'video/mp2t'])
  expect((await backend.send('/media/video/1006004/capped-1080p.mp4', {method: 'HEAD'})).status).toBe(200)
})
