/*
 * Builds a portrait from a palette and a `Look` by stacking flat shapes, all at fixed coordinates
 * in a square of 1000 units. The palette colours the background, clothes and accessories, while
 * skin and hair have their own colours. Hair comes in two parts, one drawn before the face and one
 * after it, so that the face sits between them.
 */
import {box, circle, each, ellipse, ground, group, type Palette, ring, shape, stroke} from './shapes.ts'

const skins = {fair: '#F3CBA8', warm: '#E0A97F', tan: '#BF8159', brown: '#8D5638', dark: '#5F3825'}
const hairs = {black: '#17141B', brown: '#4E2C1D', auburn: '#A65A2A', blond: '#DDAE56', grey: '#9C9CA3'}
/**
 * The position of a style selects its shapes in both `behind` and `fringe`, so a new style needs
 * an entry at the same place in each.
 */
const styles = ['long', 'short', 'bun', 'curls', 'bob', 'bald'] as const

export type Look = {
  skin: keyof typeof skins
  hair: keyof typeof hairs
  style: (typeof styles)[number]
  beard?: boolean
  glasses?: boolean
  headphones?: boolean
}

/** A flat portrait of an invented person. */
export function portrait(c: Palette, look: Look): string {
  const skin = skins[look.skin]
  const hair = hairs[look.hair]
  const style = styles.indexOf(look.style)
  const features = '#1B1114'
  // The usual dark line would hardly show on a beard or on the darkest skin.
  const smile = look.beard || look.skin === 'dark' ? '#F6E3D2' : features
  // An empty string means that no hair shows behind the head. The curls are nine circles on a half
  // circle over the head; the middle one, at `i` 4, is centred on 500, 205.
  const behind = [
    shape('M270 520C250 250 380 190 500 190S750 250 730 520V820H270Z', hair),
    '',
    `${circle(500, 190, 92, hair)}`,
    each(9, i => circle(500 + 235 * Math.cos(Math.PI + (i * Math.PI) / 8), 440 + 235 * Math.sin(Math.PI + (i * Math.PI) / 8), 92, hair)),
    shape('M290 480C280 260 390 200 500 200S720 260 710 480V640H290Z', hair),
    '',
  ][style]
  const fringe = [
    shape('M312 490C296 290 390 230 500 230S704 290 688 490C660 430 570 390 524 300C484 390 370 430 312 490Z', hair),
    shape('M316 450C300 270 400 220 500 220S700 270 684 450C670 380 620 350 560 352C470 352 350 350 316 450Z', hair),
    shape('M316 440C310 280 410 232 500 232S690 280 684 440C640 330 360 330 316 440Z', hair),
    shape('M312 450C298 290 390 228 500 228S702 290 688 450C620 352 380 352 312 450Z', hair),
    shape('M314 480C310 290 400 236 500 236S690 290 686 480C690 420 660 400 620 400H380C340 400 312 420 314 480Z', hair),
    '',
  ][style]
  // The order is the stacking: the beard covers the chin, and glasses and headphones come last to
  // lie over hair and face. Brows take the hair colour, except on a bald head without a beard.
  return `${ground(c.ground)}${circle(500, 470, 400, c.extra, 'fill-opacity=".55"')}${behind}
    ${shape('M140 1020C150 840 300 790 420 770H580C700 790 850 840 860 1020Z', c.accent)}${shape('M420 640H580V780C560 850 440 850 420 780Z', skin)}${shape('M420 690C470 750 530 750 580 690V740C540 790 460 790 420 740Z', c.deep, 'fill-opacity=".22"')}
    ${ellipse(318, 490, 34, 46, skin)}${ellipse(682, 490, 34, 46, skin)}${shape('M318 430C318 300 400 250 500 250S682 300 682 430V520C682 640 600 720 500 720S318 640 318 520Z', skin)}
    ${look.beard ? shape('M318 520C340 560 400 560 430 566C470 550 530 550 570 566C600 560 660 560 682 520C684 660 600 744 500 744S316 660 318 520Z', hair) : ''}${fringe}
    ${circle(424, 480, 15, features)}${circle(576, 480, 15, features)}${stroke('M388 436Q424 414 456 432M544 432Q576 414 612 436', look.style === 'bald' && !look.beard ? features : hair, 12)}${stroke('M500 490L486 552H512', features, 7, 'stroke-opacity=".45"')}
    ${stroke('M446 614Q500 654 554 614', smile, 11)}
    ${look.glasses ? `${ring(424, 482, 56, c.deep, 10)}${ring(576, 482, 56, c.deep, 10)}${stroke('M480 476Q500 464 520 476M368 474L322 462M632 474L678 462', c.deep, 10)}` : ''}
    ${look.headphones ? `${group(`${box(276, 430, 60, 124, c.deep, 26)}${box(664, 430, 60, 124, c.deep, 26)}`, '')}${stroke('M306 440C300 130 700 130 694 440', c.deep, 24)}` : ''}`
}
