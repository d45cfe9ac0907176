/*
 * Serves audio, video, playlists and subtitles below /media/ for GET and HEAD. `media` splits the
 * path into kind, ID, file and ending, and compares these with fixed patterns that select a
 * sender. Playlists are composed for each request, sound is generated from the episode's ID and
 * duration, and films come from the assets folder.
 */
import {existsSync} from 'node:fs'
import {sendBytes, sendFile} from './bytes.ts'
import {catalogue} from './catalogue.ts'
import {type Call, decoded, Refusal, type Service} from './http.ts'
import {sound} from './sound.ts'

// Audio and video files and playlists. All episodes with a video share the same one.

const types = {m3u8: 'application/x-mpegurl', m2ts: 'video/mp2t', mp4: 'video/mp4', webp: 'image/webp', vtt: 'text/vtt; charset=utf-8'}

/** The declared bandwidths are higher than the real ones, so that players have something to choose between. */
const QUALITIES = [
  {name: 'low', bandwidth: 400_000, resolution: '320x180'},
  {name: 'mid', bandwidth: 3_000_000, resolution: '640x360'},
  {name: 'high', bandwidth: 6_000_000, resolution: '1280x720'},
]

/** The HLS master playlist: three qualities, a second audio track and subtitles. */
function playlist(id: string): string {
  // The entries are relative to the playlist's own URL, so they continue below its ID. Encoding is
  // needed for IDs with a colon: "a:1/low.m3u8" would be read as a URL with the scheme "a".
  const folder = encodeURIComponent(id)
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:7',
    '#EXT-X-INDEPENDENT-SEGMENTS',
    '#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="sound",NAME="English",LANGUAGE="en",DEFAULT=YES,AUTOSELECT=YES',
    `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="sound",NAME="Español",LANGUAGE="es",DEFAULT=NO,AUTOSELECT=YES,URI="${folder}/sound-es.m3u8"`,
    `#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="text",NAME="English",LANGUAGE="en",DEFAULT=NO,AUTOSELECT=YES,URI="${folder}/text-en.m3u8"`,
    ...QUALITIES.flatMap(({name, bandwidth, resolution}) => [
      `#EXT-X-STREAM-INF:BANDWIDTH=${bandwidth},RESOLUTION=${resolution},CODECS="avc1.4d401f,mp4a.40.2",AUDIO="sound",SUBTITLES="text"`,
      `${folder}/${name}.m3u8`,
    ]),
  ].join('\n')
}

async function sendAsset(call: Call, name: string): Promise<void> {
  const file = new URL(`../assets/video/${name}`, import.meta.url)
  if (!existsSync(file)) throw new Refusal(404, {message: 'There is no such film.'})
  // The type follows from the text after the first dot, so a name needs exactly one dot and an
  // ending listed in `types`.
  await sendFile(call, file, types[name.slice(name.indexOf('.') + 1) as keyof typeof types])
}

async function sendPlaylist(call: Call, id: string): Promise<void> {
  const text = Buffer.from(playlist(id))
  // `to` is inclusive but `subarray` excludes its end: bytes 0 to 9 are subarray(0, 10).
  await sendBytes(call, {type: types.m3u8, size: text.length, read: (from, to) => text.subarray(from, to + 1)})
}

async function sendSound(call: Call, feed: string, id: string): Promise<void> {
  const episode = catalogue.episodes.get(id)
  const free = feed === 'free'
  // An episode without `media` has no free version, but the other kinds still play.
  if (!episode || (free && !episode.media.length)) throw new Refusal(404, {message: 'There is no such episode.'})
  await sendBytes(call, sound(id, episode.durationPlus, free))
}

export const media: Service = async call => {
  const [, place, kind = '', ...rest] = call.url.pathname.split('/')
  if (place !== 'media' || (call.method !== 'GET' && call.method !== 'HEAD')) return false
  // Decoding comes before the pattern, so the pattern judges the very characters that can end up
  // in a file name.
  const path = rest.map(decoded).join('/')
  // For example, "abc/low.m3u8" under video gives "video/low.m3u8", and "abc.mp3" under free gives
  // "free/.mp3" with an empty file part. A path that doesn't match leaves all parts empty, fits no
  // branch and returns false.
  const [, id = '', file = '', ending = ''] = /^([\w:-]+)(?:\/([\w-]+))?\.(\w+)$/.exec(path) ?? []
  const asked = `${kind}/${file}.${ending}`
  if (/^(free|plus|atmos)\/\.mp3$/.test(asked)) await sendSound(call, kind, id)
  else if (asked === 'trailer/.mp4' || asked === 'moving/.webp') await sendAsset(call, `${kind}-${id}.${ending}`)
  else if (/^(video|stream)\/\.m3u8$/.test(asked)) await sendPlaylist(call, id)
  else if (/^(video|stream)\/capped-1080p\.mp4$/.test(asked)) await sendAsset(call, 'film.mp4')
  else if (/^(video|stream)\/(low|mid|high|sound-es|text-en)\.(m3u8|m2ts|mp4|vtt)$/.test(asked)) await sendAsset(call, `${file}.${ending}`)
  else return false
  return true
}
