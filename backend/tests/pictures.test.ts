import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const OWN = process.env.PUBLIC_URL ?? 'http://localhost:4000'
const encoded = (address: string) => Buffer.from(address).toString('base64url')

/** Width and height stand in a PNG's first chunk. */
async function sizeOf(path: string): Promise<[number, number] | number> {
  const answer = await backend.send(path)
  const png = Buffer.from(await answer.arrayBuffer())
  return answer.status === 200 ? [png.readUInt32BE(16), png.readUInt32BE(20)] : answer.status
}

test.each([
  ['artwork in the width asked for', '/art/series/1001/300.png', [300, 300]],
  ['an id with a colon', '/art/episode/1006002:1/300.png', [300, 300]],
  ['another size of an own picture', `/brimola/image/fetch/w_64,h_64/${OWN}/art/series/1015/300.png`, [64, 64]],
  ['other proportions', `/brimola/image/fetch/w_200,h_100/${OWN}/art/series/1015/300.png`, [200, 100]],
  ['a default picture of the configuration', '/brimola/image/upload/v1/Social%20Images/default-show.png', [1000, 1000]],
  ['an outside address', '/brimola/image/fetch/w_64,h_64/http://example.com/art/series/1001/300.png', 400],
  ['an address that only begins like ours', `/brimola/image/fetch/w_64,h_64/${OWN}.example.com/art/series/1001/300.png`, 400],
  ['a file of the machine', '/brimola/image/fetch/w_64,h_64/file:///etc/passwd', 400],
  ['a picture as wide as a house', '/art/series/1001/99999.png', 400],
  ['a show that does not exist', '/art/series/9/300.png', 404],
  ['a path upwards', '/art/series/..%2F..%2Fetc/300.png', 404],
  ['broken escapes', '/art/series/%zz/300.png', 400],
])('%s', async (_what, path, expected) => {
  expect(await sizeOf(path)).toEqual(expected)
})

test('a share sticker is drawn from its address, whatever the layers say', async () => {
  const ground = 'v1/Social%20Images/listening-stats-hero.png'
  const layers = [
    'g_center,l_text:Fonts:sticker-heavy.ttf_100:1%252C234%252F5,co_rgb:DAFF44,x_23,y_308',
    '', // a template that the configuration leaves empty
    `g_north_west,l_fetch:${encoded(`${OWN}/art/series/1001/1400.png`)},w_430,h_430,x_288,y_691,a_9`,
    `g_north_west,l_fetch:${encoded(`${OWN}/art/series/1001/1400.png`)},w_430,h_430,x_99999,y_0`,
    `g_north_west,l_fetch:${encoded('http://example.com/x.png')},w_430,h_430,x_0,y_0`,
    'l_text:Fonts:unknown.otf_9:100%,e_shadow,%%%',
  ]
  expect(await sizeOf(`/brimola/image/upload/w_1080,h_1920/${layers.join('/')}/${ground}`)).toEqual([1080, 1920])
})
