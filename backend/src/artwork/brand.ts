/*
 * Draws pictures as SVG markup and hands them out by path. `brandPicture` looks up a function in
 * `pictures` and calls it, so nothing is drawn while the module loads and each request draws anew.
 * The drawings layer shapes, lettering and pieces of show covers, and later markup covers earlier
 * markup. Gradients and clip paths are referenced by id, so ids must be unique within one picture.
 */
import {ownEntry} from '../ownEntry.ts'
import {picture, showCover} from './covers.ts'
import {letter} from './lettering.ts'
import {palettes} from './palettes.ts'
import {scenes} from './scenes/all.ts'
import {blend, box, chance, circle, each, group, ring, shape, stroke} from './shapes.ts'
import {type Face, familyOf, widthOf} from './typeface.ts'

// Pictures of the product itself, by the names that the application and its configuration use.

const [DARK, DEEP, TEAL, BRIGHT, OBSIDIAN, PEACOCK, MINT] = ['#0F2D31', '#072731', '#005A69', '#63CDC7', '#40136D', '#50CEBB', '#CCFFEA']

/** The product's name as a path of 250 × 37. The holes in the letters are play triangles, drawn in the opposite direction to cut them out. */
const NAME =
  'M0 0h19.5a9.75 9.75 0 0 1 7.04 16.5a11 11 0 0 1-5.54 20.5h-21zm10.5 6.5v8.5l7.5-4.25zm0 14.25v9.5l8.5-4.75z' +
  'M37.3 0h20.5a12.25 12.25 0 0 1 5.6 23.1l7.9 13.9h-12l-6.9-12.5h-4.6v12.5h-10.5zm10.5 7.5v9.5l8.5-4.75z' +
  'M76.3 0h10.5v37h-10.5zM92.6 0h11l10.5 16.5l10.5-16.5h11v37h-10.5v-19.5l-8.5 13h-5l-8.5-13v19.5h-10.5z' +
  'M158.9 0a18.5 18.5 0 0 1 0 37a18.5 18.5 0 0 1 0-37zm-5 9.5v18l15-9zM182.7 0h10.5v27.5h14.5v9.5h-25z' +
  'M224.25 0h11.5l14.25 37h-11.25l-1.75-5h-14l-1.75 5h-11.25zm5.75 10.5l-4.6 13.5h9.2z'
/**
 * The first letter with its two holes, which is everything before the second letter's start at
 * 'M37.3'. If that start changes in NAME, `indexOf` gives -1 and the slice silently keeps nearly
 * the whole name.
 */
const INITIAL = NAME.slice(0, NAME.indexOf('M37.3'))
/**
 * In the coordinates of NAME, just right of its 250 units: from 256.25 to 278.25 across, and
 * centred on 18.5, half the name's height.
 */
const PLUS = 'M263 7.5h8.5v6.75h6.75v8.5h-6.75v6.75h-8.5v-6.75h-6.75v-8.5h6.75z'

/**
 * `x` and `y` are the top left corner in units of the picture, because the scale applies before
 * the shift. The height follows from the width: 360 wide is about 53 high.
 */
const name = (x: number, y: number, width: number, fill: string) => shape(NAME, fill, `transform="translate(${x} ${y}) scale(${width / 250})"`)

type Cover = [scene: keyof typeof scenes, colours: keyof typeof palettes]
/**
 * The order matters, as pictures take runs of neighbours by index. The welcome picture uses the
 * first 15, the card for kids the last three, from index 14.
 */
const covers: Cover[] = [
  ['ferry', 'harbour'],
  ['otterAndOwl', 'meadow'],
  ['record', 'plum'],
  ['fiveDays', 'citrus'],
  ['kiln', 'clay'],
  ['openWindow', 'peach'],
  ['beacon', 'night'],
  ['friedEgg', 'lagoon'],
  ['stones', 'moss'],
  ['lanterns', 'lantern'],
  ['voices', 'ledger'],
  ['footprints', 'frost'],
  ['smallPlanet', 'night'],
  ['dunes', 'clay'],
  ['whale', 'meadow'],
  ['otterAndOwl', 'citrus'],
  ['smallPlanet', 'night'],
]

/** Part of a cover without its title, with rounded corners. */
function tile([scene, colours]: Cover, index: number, x: number, y: number, size: number): string {
  const id = `tile${index}`
  // Adds the tile's id to the ids inside the scene and to the references to them, so `url(#sky)`
  // in tile 3 becomes `url(#skytile3)`. Otherwise two tiles with the same scene would define the
  // same id, and one would use the other's definition.
  const content = scenes[scene](palettes[colours], chance(id)).replace(/(id="|url\(#)(\w+)/g, `$1$2${id}`)
  // Shows the square of 760 units that starts at 120, 240 in the scene, scaled to the size of the
  // tile. The clip path is in the picture's coordinates, so it belongs on the outer group, outside
  // the scaling.
  return `<clipPath id="${id}">${box(x, y, size, size, '#000', size * 0.05)}</clipPath><g clip-path="url(#${id})">${group(content, `translate(${x} ${y}) scale(${size / 760}) translate(-120 -240)`)}</g>`
}

/**
 * Odd columns hang half a tile lower. With 3 columns of size 420, index 4 is in column 1 and row
 * 1, at x 444 and y 444 + 210 = 654. Covers repeat when the count exceeds the list.
 */
const wall = (from: number, count: number, columns: number, size: number) =>
  each(count, index =>
    tile(
      covers[(index + from) % covers.length] as Cover,
      index,
      (index % columns) * (size + 24),
      Math.floor(index / columns) * (size + 24) + ((index % columns) % 2) * size * 0.5,
      size,
    ),
  )

/**
 * The fade starts from '#0F2D3100', which is DARK at zero opacity; change both together, or the
 * fade passes through another hue.
 */
const welcome = () =>
  picture(
    1080,
    1920,
    `${box(0, 0, 1080, 1920, DARK)}${group(wall(0, 15, 3, 420), 'translate(-150 -190) rotate(-8 600 900)')}${blend('dusk', '#0F2D3100', DARK, 500, 1000)}${box(0, 0, 1080, 1920, 'url(#dusk)')}`,
  )

/** The card on the home page that opens all shows: a fan of covers. */
const allShows = (title: string, from: number, ground: string) =>
  picture(
    1050,
    300,
    `${box(0, 0, 1050, 300, ground, 24)}${letter(title, {face: 'grotesque', colour: '#FAFAF9', x: 54, y: 72, width: 420, height: 156})}
    ${[-9, 2, 10].map((turn, index) => group(tile(covers[from + index] as Cover, index, 545 + index * 150, 64 + (index % 2) * 10, 168), `rotate(${turn} ${629 + index * 150} 150)`)).join('')}`,
  )

/**
 * The bars are 40 to 230 high and centred on y 400, so they stay below the title, which ends at
 * 206 at the latest. Their heights depend on the index alone, so the banner is the same on each
 * call. The last bar ends at 1037 of 1050.
 */
const statisticsBanner = () =>
  picture(
    1050,
    540,
    `${box(0, 0, 1050, 540, DEEP)}${each(46, index => {
      const height = 40 + 190 * Math.abs(Math.sin(index * 0.7) * Math.cos(index * 0.23))
      return box(18 + index * 22.4, 400 - height / 2, 11, height, index % 5 ? '#1B7887' : '#06B9C0', 5)
    })}${letter('Your year, out loud', {face: 'gothic', colour: '#FAFAF9', x: 525, y: 76, width: 900, height: 130, align: 'middle'})}`,
  )

const badge = () =>
  picture(
    96,
    96,
    `${circle(48, 48, 46, '#F3A949')}${circle(48, 48, 38, DARK)}${shape('M48 20L56.2 38.6L76.4 40.6L61.2 54L65.6 73.8L48 63.4L30.4 73.8L34.8 54L19.6 40.6L39.8 38.6Z', '#F3A949')}`,
  )

/** The default picture. */
const anyShow = () =>
  picture(
    1000,
    1000,
    `${box(0, 0, 1000, 1000, TEAL)}${each(6, index => ring(500, 500, 250 + index * 90, BRIGHT, 10, `stroke-opacity="${0.5 - index * 0.07}"`))}${circle(500, 500, 210, DARK)}${shape(INITIAL, '#FAFAF9', 'transform="translate(424 390) scale(5.9)"')}`,
  )

/** Logos for the top of the home page, which tints them. The first one is a path, the others are text. */
const wordmarks: Record<string, [text: string, face: Face]> = {
  'all-content': ['Brimola', 'text'],
  kids: ['Kids', 'soft'],
  velmora: ['Velmora', 'grotesque'],
  dunmarch: ['Dunmarch', 'serif'],
  'open-window': ['Open Window', 'serif'],
}
/**
 * The path's 37 units at scale .434 give 16.06, and its 250 units give 108.5, rounded up to 109 in
 * `wordmarkSize`. The scale, that width and this height have to change together.
 */
const LOGO_HEIGHT = 16
/** Logos are centred vertically. At this height the text has the same baseline as the first logo, with room for descenders. */
const LETTERED_HEIGHT = 24
const LOGO_TEXT = 16.5
/** The pixel ratio; phones have up to four. */
const SHARPNESS = 4

/** In points. Subscribers see the same logo with a plus sign. */
export function wordmarkSize(id: string, plus: boolean): {width: number; height: number} {
  const [text, face] = wordmarks[id] ?? ['', 'text']
  // `widthOf` measures at font size 1, hence the multiplication. Rounding up keeps the last letter
  // from being cut off.
  const width = id === 'all-content' ? 109 : Math.ceil(widthOf(text, face) * LOGO_TEXT)
  return {width: width + (plus ? 13 : 0), height: id === 'all-content' ? LOGO_HEIGHT : LETTERED_HEIGHT}
}

function wordmark(id: string, plus: boolean): string {
  const [text, face] = wordmarks[id] ?? ['', 'text']
  const {width, height} = wordmarkSize(id, plus)
  // 4 for lettered logos and 0 for the first one. The text's baseline is then at 4 + 16 - 0.3 =
  // 19.7, which leaves 4.3 for descenders.
  const top = (height - LOGO_HEIGHT) / 2
  // The text goes into the markup unescaped, so the entries of `wordmarks` must not contain `&` or
  // `<`.
  const lettering =
    id === 'all-content'
      ? shape(NAME, '#fff', 'transform="scale(.434)"')
      : `<text y="${top + LOGO_HEIGHT - 0.3}" font-family="${familyOf(face)}" font-size="${LOGO_TEXT}" fill="#fff">${text}</text>`
  // The plus sign ends at about 120.8 after scaling. For the first logo the width is 109 + 13 =
  // 122 and the shift is 0; for the others the shift keeps the same gap to the right edge.
  const sign = plus ? shape(PLUS, '#fff', `transform="translate(${width - 122} ${top}) scale(.434)"`) : ''
  // Everything above is in points; only here does it become pixels, so the first logo of 109 × 16
  // is 436 × 64.
  return picture(width * SHARPNESS, height * SHARPNESS, group(lettering + sign, `scale(${SHARPNESS})`))
}

/** The background of the share sticker, below the user's statistics. */
const sticker = () =>
  picture(
    1080,
    1920,
    `${box(0, 0, 1080, 1920, PEACOCK)}${each(9, index => stroke(`M-40 ${120 + index * 90}C300 ${40 + index * 90} 700 ${230 + index * 90} 1120 ${90 + index * 90}`, MINT, 14, 'stroke-opacity=".35"'))}
    ${name(72, 84, 360, OBSIDIAN)}${letter('My year in podcasts', {face: 'gothic', colour: OBSIDIAN, x: 66, y: 190, width: 950, height: 390})}
    ${shape('M0 1130L1080 1080V1500L0 1540Z', MINT)}${box(326, 1192, 474, 152, OBSIDIAN, 16, 'transform="rotate(-1.5 563 1268)"')}${letter('Episodes', {face: 'gothic', colour: OBSIDIAN, x: 826, y: 1240, width: 220, height: 56})}
    ${shape('M0 1500L1080 1440V1920H0Z', OBSIDIAN)}${letter('And nothing but', {face: 'label', colour: MINT, x: 540, y: 1514, width: 700, height: 40, align: 'middle'})}`,
  )

/**
 * Draws labels and an empty panel but no figures. The rings fade from .42 to .07; a tenth one
 * would get a negative opacity.
 */
const formerSticker = () =>
  picture(
    1080,
    1920,
    `${blend('sea', DEEP, TEAL, 0, 1920)}${box(0, 0, 1080, 1920, 'url(#sea)')}${each(8, index => ring(774, 780, 260 + index * 110, '#06B9C0', 6, `stroke-opacity="${0.42 - index * 0.05}"`))}
    ${name(100, 110, 330, '#FAFAF9')}${letter('My year in podcasts', {face: 'gothic', colour: '#FAFAF9', x: 98, y: 220, width: 700, height: 290})}
    ${letter('Most played', {face: 'label', colour: '#06B9C0', x: 594, y: 546, width: 360, height: 38})}${letter('First of the year', {face: 'label', colour: '#06B9C0', x: 100, y: 1000, width: 360, height: 38})}
    ${box(70, 1560, 940, 220, DEEP, 28)}
    ${letter('Minutes', {face: 'label', colour: '#FAFAF9', x: 170, y: 1708, width: 300, height: 34})}${letter('Episodes', {face: 'label', colour: '#FAFAF9', x: 735, y: 1708, width: 300, height: 34})}`,
  )

/**
 * The keys are matched exactly, including spaces and capitals. Several of them may share one
 * drawing, as `anyShow` does.
 */
const pictures: Record<string, () => string> = {
  'app/welcome.png': welcome,
  'app/all-podcasts.png': () => allShows('All Podcasts', 0, TEAL),
  'app/all-podcasts-kids.png': () => allShows('All Kids & Family', 14, '#B9485A'),
  'app/superfan-badge.png': badge,
  'app/listening-stats-banner.png': statisticsBanner,
  'app/show.png': anyShow,
  'app/highlight-1.png': () => showCover({scene: 'openWindow', colours: ['peach'], face: 'serif'}, 'Open Window', 'highlight-1'),
  'app/highlight-2.png': () => showCover({scene: 'record', colours: ['plum'], face: 'gothic'}, 'Velmora After Dark', 'highlight-2'),
  'Social Images/Brimola Default Image.png': anyShow,
  'Social Images/default-show.png': anyShow,
  'Social Images/listening-stats-hero.png': sticker,
  'Social Images/brimola-listening-stats-2023-PNG.png': formerSticker,
}

// Each logo gets two entries, such as 'app/wordmark-kids.png' and 'app/wordmark-kids-plus.png'. An
// id that itself ends in '-plus' could therefore overwrite another logo's entry.
for (const id of Object.keys(wordmarks)) {
  pictures[`app/wordmark-${id}.png`] = () => wordmark(id, false)
  pictures[`app/wordmark-${id}-plus.png`] = () => wordmark(id, true)
}

export const brandPicture = (id: string): string | undefined => ownEntry(pictures, id)?.()
