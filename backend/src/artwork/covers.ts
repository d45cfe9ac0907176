import {letter} from './lettering.ts'
import {type PaletteName, palettes} from './palettes.ts'
import {type Look, portrait} from './portrait.ts'
import {type SceneName, scenes} from './scenes/all.ts'
import {box, chance, circle, each, group, type Palette, ring} from './shapes.ts'
import type {Face} from './typeface.ts'

/** The artwork of a show. Seasons and episodes use the same scene in other colours. */
export type Art = {
  scene: SceneName
  colours: [PaletteName, ...PaletteName[]]
  face: Face
  /** The large text on the artwork of episodes; the episode number by default. */
  mark?: 'number' | 'weekday' | 'none'
}

export function showCover(art: Art, title: string, id: string): string {
  const colours = palettes[art.colours[0]]
  return square(`${scene(art, colours, id)}${letter(title, {face: art.face, colour: inkOver(art, colours), x: 64, y: 66, width: 872, height: 250})}`)
}

export function seasonCover(art: Art, show: string, title: string, id: string, number: number): string {
  const colours = other(art, number)
  return square(
    `${scene(art, colours, id)}${caption(show, inkOver(art, colours))}${letter(title, {face: art.face, colour: inkOver(art, colours), x: 64, y: 134, width: 872, height: 200, largest: 190})}`,
  )
}

/** `place` is the episode's position in the show, so that consecutive episodes have different colours. */
export function episodeCover(art: Art, show: string, id: string, place: number, mark: string): string {
  const colours = other(art, place)
  const large = mark && letter(mark, {face: art.face, colour: inkOver(art, colours), x: 58, y: 142, width: 420, height: 190, largest: 270})
  return square(`${scene(art, colours, id)}${caption(show, inkOver(art, colours))}${large}`)
}

/** Combines parts of the artwork of a playlist's shows. */
export function mixCover(title: string, arts: Art[], id: string): string {
  const colours = palettes.night
  const places = [
    [700, 640, 250],
    [330, 730, 190],
    [560, 880, 110],
  ] as const
  const pieces = places.map(([x, y, radius], index) => {
    const art = arts[index % arts.length] as Art
    return `${circle(x, y, radius + 16, colours.light)}${porthole(`${id}-${index}`, x, y, radius, scene(art, palettes[art.colours[0]], `${id}${index}`))}`
  })
  return square(
    `${box(0, 0, 1000, 1000, colours.ground)}${each(9, i => ring(700, 640, 330 + i * 74, colours.mid, 5, 'stroke-opacity=".55"'))}${pieces.join('')}${caption('Playlist', colours.light)}${letter(title, {face: 'soft', colour: colours.light, x: 64, y: 136, width: 872, height: 190, largest: 130})}`,
  )
}

/** Moves the title down, because the application renders a button over the top left of a large card. */
export const lowerLettering = (cover: string) => cover.replaceAll('<text ', '<text transform="translate(0 150)" ')

export const hostPortrait = (look: Look, colours: PaletteName) => square(portrait(palettes[colours], look))

/** A wide picture with the title on the left and the scene in a circle on the right. */
export function banner(art: Art, title: string, id: string, width: number, height: number): string {
  const colours = palettes[art.colours[0]]
  const radius = height * 0.62
  const [x, y] = [width - radius * 0.66, height * 0.52]
  const frame = radius * 1.08
  const margin = height * 0.1
  const text = {face: art.face, colour: ink(colours), x: margin, y: margin, width: x - frame - margin * 1.5, height: height * 0.8, largest: height * 0.25}
  return picture(
    width,
    height,
    `${box(0, 0, width, height, colours.ground)}${circle(x, y, frame, colours.accent)}${porthole(id, x, y, radius, scene(art, colours, id), 60)}${title && letter(title, text)}`,
  )
}

const square = (content: string) => picture(1000, 1000, content)

export const picture = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

/** The colour behind the title in scenes where that is not the background colour. */
const skies: Partial<Record<SceneName, keyof Palette>> = {
  ferry: 'deep',
  breaker: 'accent',
  wrack: 'extra',
  dunes: 'accent',
  beacon: 'deep',
  stage: 'deep',
  lanterns: 'deep',
  stones: 'extra',
  footprints: 'mid',
  facade: 'deep',
  lastCarriage: 'deep',
}

/** A text colour with enough contrast to the colour behind it. */
const ink = (colours: Palette, behind: keyof Palette = 'ground') => (brightness(colours[behind]) > 0.55 ? colours.deep : colours.light)
const inkOver = (art: Art, colours: Palette) => ink(colours, skies[art.scene])

function scene(art: Art, colours: Palette, id: string): string {
  return scenes[art.scene](colours, chance(id))
}

function other(art: Art, turn: number): Palette {
  return palettes[art.colours[turn % art.colours.length] as PaletteName]
}

const caption = (text: string, colour: string) => letter(text, {face: 'label', colour, x: 64, y: 64, width: 800, height: 44, largest: 52})

/** Clips another picture to a circle. `aside` shifts its content to the left. */
function porthole(id: string, x: number, y: number, radius: number, content: string, aside = 0): string {
  const name = `hole-${id.replace(/\W/g, '-')}`
  const scale = (radius * 2) / 700
  return `<clipPath id="${name}">${circle(x, y, radius, '#000')}</clipPath><g clip-path="url(#${name})">${group(content.replace(/(id="|url\(#)(\w+)/g, `$1$2${name}`), `translate(${x - radius} ${y - radius}) scale(${scale}) translate(${-150 - aside} -300)`)}</g>`
}

function brightness(colour: string): number {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map(at => Number.parseInt(colour.slice(at, at + 2), 16) / 255)
  return red * 0.3 + green * 0.59 + blue * 0.11
}
