import {expect, test} from 'vitest'
import {chooseVariant, localise} from './playlist'

const master = `#EXTM3U
#EXT-X-STREAM-INF:AVERAGE-BANDWIDTH=100,BANDWIDTH=6000000,CODECS="avc1.4d401f,mp4a.40.2"
high.m3u8?token=1
#EXT-X-STREAM-INF:BANDWIDTH=400000
low.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=3000000
mid.m3u8
`

test.each([
  ['the best variant within the bit rate', 3_000_000, 'mid.m3u8'],
  ['the smallest one when none fits', 1000, 'low.m3u8'],
  ['a URL with its query', 9_000_000, 'high.m3u8?token=1'],
])('chooses %s', (_title, bitrate, address) => expect(chooseVariant(master, bitrate)).toBe(address))

test('stores each file of a variant under its own name, and byte ranges of one file as one file', () => {
  const playlist = `#EXTM3U
#EXT-X-KEY:METHOD=AES-128,URI="https://keys.example.com/../../k"
#EXT-X-MAP:URI="all.mp4",BYTERANGE="800@0"
#EXT-X-BYTERANGE:500@800
all.mp4
#EXT-X-BYTERANGE:600@1300
all.mp4
../other/../ad.ts?b=1
#EXT-X-ENDLIST`
  expect(chooseVariant(playlist, 1)).toBeNull()
  expect(localise(playlist, 'https://media.example.com/video/1/mid.m3u8')).toEqual({
    text: `#EXTM3U
#EXT-X-KEY:METHOD=AES-128,URI="0"
#EXT-X-MAP:URI="1.mp4",BYTERANGE="800@0"
#EXT-X-BYTERANGE:500@800
1.mp4
#EXT-X-BYTERANGE:600@1300
1.mp4
2.ts
#EXT-X-ENDLIST`,
    files: [
      {url: 'https://keys.example.com/k', name: '0', isKey: true},
      {url: 'https://media.example.com/video/1/all.mp4', name: '1.mp4', isKey: false},
      {url: 'https://media.example.com/video/ad.ts?b=1', name: '2.ts'},
    ],
  })
})
