/*
 * Requests artwork, resized pictures and a composed share sticker, and compares the size of the
 * returned image or the status of a refused request. `sizeOf` gives both in one value, so a row
 * expects either a pair of numbers or a single status. `OWN` is the address under which the
 * backend must recognize its own pictures.
 */
import {afterAll, beforeAll, expect, test} from 'vitest'
import {Backend} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

/**
 * Has to agree with the public address that the backend uses, or the rows for its own pictures
 * would be refused like those of another server.
 */
const OWN = process.env.PUBLIC_URL ?? 'http://localhost:4000'
const encoded = (address: string) => Buffer.from(address).toString('base64url')

/** Reads width and height from the first chunk of the PNG, or returns the status of a failed request. */
async function sizeOf(path: string): Promise<[number, number] | number> {
  const response = await backend.send(path)
  const png = Buffer.from(await response.arrayBuffer())
  // A PNG begins with 8 bytes of signature, then 4 for the length and 4 for the type of the first
  // chunk. Width and height follow at 16 and 20 as big-endian numbers.
  return response.status === 200 ? [png.readUInt32BE(16), png.readUInt32BE(20)] : response.status
}

// The row with `.example.com` after `OWN` begins with the right address but names another host, so
// comparing the start of the URL is not enough to refuse it.
test.each([
  ['artwork in the requested width', '/art/series/1001/300.png', [300, 300]],
  ['an id with a colon', '/art/episode/1006002:1/300.png', [300, 300]],
  ['a resized picture of this server', `/brimola/image/fetch/w_64,h_64/${OWN}/art/series/1015/300.png`, [64, 64]],
  ['another aspect ratio', `/brimola/image/fetch/w_200,h_100/${OWN}/art/series/1015/300.png`, [200, 100]],
  ['a default picture of the configuration', '/brimola/image/upload/v1/Social%20Images/default-show.png', [1000, 1000]],
  ['a URL of another server', '/brimola/image/fetch/w_64,h_64/http://example.com/art/series/1001/300.png', 400],
  ['a URL that only starts like this server', `/brimola/image/fetch/w_64,h_64/${OWN}.example.com/art/series/1001/300.png`, 400],
  ['a local file', '/brimola/image/fetch/w_64,h_64/file:///etc/passwd', 400],
  ['a picture that is too large', '/art/series/1001/99999.png', 400],
  ['a show that does not exist', '/art/series/9/300.png', 404],
  ['a path with ".."', '/art/series/..%2F..%2Fetc/300.png', 404],
  ['malformed escapes', '/art/series/%zz/300.png', 400],
])('%s', async (_what, path, expected) => {
  expect(await sizeOf(path)).toEqual(expected)
})

test('a share sticker is rendered from its URL, even with invalid layers', async () => {
  const ground = 'v1/Social%20Images/listening-stats-hero.png'
  // The text is escaped twice: `%252C` decodes to `%2C` and only then to a comma. This keeps the
  // comma and slash of "1,234/5" from being taken for separators of parameters and layers.
  const layers = [
    'g_center,l_text:Fonts:sticker-heavy.ttf_100:1%252C234%252F5,co_rgb:DAFF44,x_23,y_308',
    '', // from an empty template in the configuration
    `g_north_west,l_fetch:${encoded(`${OWN}/art/series/1001/1400.png`)},w_430,h_430,x_288,y_691,a_9`,
    `g_north_west,l_fetch:${encoded(`${OWN}/art/series/1001/1400.png`)},w_430,h_430,x_99999,y_0`,
    `g_north_west,l_fetch:${encoded('http://example.com/x.png')},w_430,h_430,x_0,y_0`,
    'l_text:Fonts:unknown.otf_9:100%,e_shadow,%%%',
  ]
  // The empty layer leaves two slashes in a row in the path. Only the size is checked, so invalid
  // layers must not make the request fail, whatever is drawn.
  expect(await sizeOf(`/brimola/image/upload/w_1080,h_1920/${layers.join('/')}/${ground}`)).toEqual([1080, 1920])
})
