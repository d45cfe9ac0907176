/*
 * Turns a palette and a random source into SVG markup for nine outdoor pictures. The strings carry
 * no svg element of their own, so a caller has to wrap them. Elements are painted in the order
 * they are joined, so the sky comes first and near things last; moving a piece changes what it
 * covers. Most of the drawing is fixed, and the random draws only shift, size, mirror or recolour
 * parts of it, so the same palette and seed give the same picture.
 */
import {blend, box, circle, each, eachOf, ellipse, ground, group, ring, type Scene, shape, stroke, swell} from '../shapes.ts'

/** Sky lanterns. */
export const lanterns: Scene = (c, k) => {
  // One draw moves five of the seven lanterns, some up while others go down. At 40 the largest
  // sinks from 480 to 520 while the second rises from 650 to 626.
  const lift = k.between(-40, 40)
  // Drawn around its own origin and then scaled and translated, so x and y stay canvas positions
  // at any size. The three seams start at -34, 0 and 34 and bulge to -52, 0 and 52, which leaves
  // the middle one straight.
  const lantern = (x: number, y: number, size: number, fill: string) =>
    group(
      `${circle(0, 0, 150, c.accent, 'fill-opacity=".12"')}${shape('M-62-70C-100-40-100 50-58 78H58C100 50 100-40 62-70Z', fill)}${each(3, i => stroke(`M${-34 + i * 34} -68C${-52 + i * 52} -30 ${-52 + i * 52} 40 ${-34 + i * 34} 76`, c.ground, 4, 'stroke-opacity=".45"'))}${box(-40, -86, 80, 18, c.deep, 4)}${box(-36, 76, 72, 14, c.deep, 4)}${circle(0, 92, 8, c.light)}`,
      `translate(${x} ${y}) scale(${size})`,
    )
  // The gradient id and the url in the ground must match, or the sky loses its fill. Ids are
  // shared by a whole document, so pictures inlined on one page should not reuse this one for
  // other colours.
  return `${blend('dusk', c.deep, c.mid)}${ground('url(#dusk)')}${shape('M-20 900C160 800 300 880 460 840S800 780 1020 880V1020H-20Z', c.deep)}
    ${lantern(700, 480 + lift, 1.5, c.accent)}${lantern(300, 650 - lift * 0.6, 1.15, c.extra)}${lantern(520, 770 + lift * 0.4, 0.72, c.light)}${lantern(880, 760 - lift * 0.3, 0.62, c.accent)}${lantern(116, 800 + lift * 0.5, 0.55, c.light)}${lantern(478, 566, 0.42, c.extra)}${lantern(930, 330, 0.36, c.extra)}`
}

/** Standing stones on a moor. */
export const stones: Scene = (c, k) => {
  const sun = k.between(300, 720)
  // A rise lifts only the top of a stone: 110 puts it at 450, while the feet stay at 800. The
  // nearer hill has to follow the stones, because its edge lies above 800 and buries those feet.
  return `${ground(c.extra)}${circle(sun, 540, 150, c.accent)}${shape('M-20 640C200 560 420 600 600 640S900 600 1020 560V1020H-20Z', c.mid)}
    ${eachOf([40, 110, 170, 90, 20], (rise, i) => shape(`M${150 + i * 160} 800L${168 + i * 160} ${560 - rise}C${190 + i * 160} ${530 - rise} ${230 + i * 160} ${540 - rise} ${236 + i * 160} ${580 - rise}L${250 + i * 160} 800Z`, c.deep))}
    ${shape('M-20 780C180 720 380 760 560 770S860 720 1020 760V1020H-20Z', c.ground)}${shape('M-20 900C240 830 520 880 1020 850V1020H-20Z', c.deep)}`
}

/** Footprints in the snow, between pines. */
export const footprints: Scene = (c, k) => {
  const side = k.pick([-1, 1])
  // The foot of the tree is at the origin, so y is where it stands and size grows it upwards. The
  // paler shape covers only the right half, as snow lit from one side.
  const pine = (x: number, y: number, size: number) =>
    group(
      `${box(-9, 0, 18, 60, c.deep)}${shape('M0-220L70-90H38L92 10H-92L-38-90H-70Z', c.deep)}${shape('M0-220L70-90H38L92 10H0Z', c.ground, 'fill-opacity=".7"')}`,
      `translate(${x} ${y}) scale(${size})`,
    )
  // Tree sizes cycle through 0.75, 1.23, 1.07 and 0.91 without using a random draw. The squared
  // index spreads the prints towards the viewer while their radii grow from 9 by 14 to 25.8 by
  // 36.4. Mirroring maps x to 1000 - x, so a trail starting at 430 starts at 570 instead.
  return `${ground(c.mid)}${circle(500, 470, 110, c.light)}${each(9, i => pine(40 + i * 118, 600 + (i % 3) * 14, 0.75 + ((i * 7) % 4) * 0.16))}
    ${shape('M-20 610C260 560 520 640 1020 590V1020H-20Z', c.light)}
    ${group(
      each(8, i =>
        ellipse(
          430 + (i % 2 ? 46 : 0) * (1 + i * 0.16) + i * i * 5,
          660 + i * 22 + i * i * 4,
          9 + i * 2.4,
          14 + i * 3.2,
          i === 5 ? c.accent : c.ground,
          `transform="rotate(14 430 ${660 + i * 40})"`,
        ),
      ),
      side < 0 ? 'translate(1000 0) scale(-1 1)' : '',
    )}`
}

/** A city at dusk, with lit windows. */
export const blueHour: Scene = (c, k) => {
  // Drawn once and kept, because both rows of buildings below reuse these heights.
  const heights = Array.from({length: 9}, () => k.between(240, 470))
  // The back row uses all nine heights stretched by 1.15; the front row skips the first, so
  // neighbours in depth differ. A window is lit where i * 5 + w * 3 divides by 4: building 1
  // lights windows 1 and 5, from sums 8 and 20. That pattern lights one or two of the six windows
  // per front building.
  return `${blend('hour', c.ground, c.extra, 100, 800)}${ground('url(#hour)')}${circle(300, 560, 90, c.light, 'fill-opacity=".9"')}
    ${eachOf(heights, (height, i) => box(-20 + i * 118, 1000 - height * 1.15, 110, 700, c.mid))}
    ${eachOf(heights.slice(1), (height, i) => `${box(-60 + i * 150, 1010 - height, 132, 600, c.deep)}${each(6, w => ((i * 5 + w * 3) % 4 ? '' : box(-38 + i * 150 + (w % 2) * 58, 1040 - height + Math.floor(w / 2) * 62, 30, 34, c.accent, 3)))}`)}
    ${stroke('M760 1020V560Q760 500 700 500H680', c.deep, 16)}${shape('M640 500H720L700 540H660Z', c.deep)}${circle(680, 552, 26, c.accent)}${circle(680, 560, 84, c.accent, 'fill-opacity=".22"')}`
}

/** A stack of balanced pebbles. */
export const pebbles: Scene = (c, k) => {
  const lean = k.between(-14, 14)
  // Stones are painted from the bottom up and overlap slightly: the second reaches down to 792,
  // past the top of the first at 776. Neighbours in the middle move against each other, so a lean
  // of 14 gives centres 514, 456 and 514, while the bottom and top stones stay put.
  return `${ground(c.ground)}${circle(720, 470, 120, c.extra)}${shape('M-20 880H1020V1020H-20Z', c.mid)}
    ${ellipse(480, 850, 250, 74, c.deep)}${ellipse(500 + lean, 730, 186, 62, c.accent)}${ellipse(470 - lean, 630, 140, 52, c.light)}${ellipse(500 + lean, 545, 96, 42, c.mid)}${ellipse(484, 474, 58, 34, c.deep)}
    ${stroke(`M${370 + lean} 708C440 690 540 690 ${610 + lean} 706`, c.light, 8)}${stroke('M380 640C440 654 520 652 566 636', c.mid, 7)}${ellipse(850, 880, 60, 22, c.deep)}${ellipse(160, 890, 44, 16, c.light)}`
}

/** Sunlight through leaves. */
export const leafLight: Scene = (c, k) => {
  // The stalk end is the origin and the tip lies at 260, so turning swings the leaf around the
  // point where it is attached.
  const leaf = (x: number, y: number, turn: number, size: number, fill: string) =>
    group(
      `${shape('M0 0C70-60 190-60 260 0C190 60 70 60 0 0Z', fill)}${stroke('M10 0H236', c.deep, 5, 'stroke-opacity=".4"')}`,
      `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
    )
  const turn = k.between(-10, 10)
  // Multiplying the index and taking a remainder scatters the spots without a random draw. Spot 3
  // lands at 149, 491 with radius 77.
  return `${ground(c.ground)}${each(9, i => circle(120 + ((i * 283) % 820), 420 + ((i * 197) % 520), 46 + ((i * 37) % 80), c.extra, `fill-opacity="${0.12 + (i % 3) * 0.1}"`))}
    ${stroke('M1040 380C860 440 700 600 640 1040', c.deep, 16)}
    ${leaf(820, 500, 190 + turn, 1.2, c.mid)}${leaf(760, 590, 20 + turn, 0.95, c.extra)}${leaf(706, 690, 200 - turn, 1.5, c.mid)}${leaf(680, 760, 8 + turn, 1.15, c.light)}${leaf(656, 880, 186 + turn, 1.7, c.extra)}${leaf(650, 920, -8, 1.3, c.mid)}${leaf(920, 430, 250, 0.8, c.light)}`
}

/** The last carriage of a departing train. */
export const lastCarriage: Scene = (c, k) => {
  // Picked once so that both lamps and their glows share a colour.
  const lamp = k.pick([c.accent, c.extra])
  // Sleepers widen, thicken and move apart with the square of the index: the first spans 120 at y
  // 660, the last 690 at y 975. The carriage is painted afterwards and hides the first two.
  return `${ground(c.deep)}${shape('M500 520L-100 1020H180ZM500 520L1100 1020H820Z', c.ground)}${stroke('M470 620L250 1020M530 620L750 1020', c.mid, 20)}${each(6, i => stroke(`M${440 - i * i * 9 - i * 12} ${660 + i * i * 9 + i * 18}H${560 + i * i * 9 + i * 12}`, c.mid, 6 + i * 3))}
    ${shape('M330 700V440Q330 330 500 330T670 440V700Z', c.accent)}${shape('M330 560H670V600H330Z', c.light)}${box(384, 420, 96, 110, c.extra, 12)}${box(520, 420, 96, 110, c.extra, 12)}${box(452, 610, 96, 90, c.deep, 6)}
    ${circle(376, 654, 20, lamp)}${circle(624, 654, 20, lamp)}${circle(376, 654, 46, lamp, 'fill-opacity=".3"')}${circle(624, 654, 46, lamp, 'fill-opacity=".3"')}${box(310, 696, 380, 26, c.mid, 6)}`
}

/** A small planet with a lit house on it. */
export const smallPlanet: Scene = (c, k) => {
  const turn = k.between(-16, 16)
  // The ring's transforms apply from right to left: squashing moves its centre from 720 to about
  // 158, and adding 560 brings it back to 718 before the tilt. The planet then hides its middle,
  // and the final arc passes in front. The house turns around the planet's centre, so it stays on
  // the surface. The crescent is a disc covered by one in the ground colour, so it relies on a
  // plain background.
  return `${ground(c.ground)}${each(16, i => circle((i * 367 + 40) % 1000, 330 + ((i * 149) % 620), 4 + (i % 3) * 2, c.light))}${ring(500, 720, 330, c.accent, 10, `transform="rotate(${-14 + turn} 500 720) translate(0 560) scale(1 .22)"`)}
    ${circle(500, 720, 220, c.mid)}${shape('M296 640C380 600 420 700 520 660S660 600 700 630A220 220 0 0 0 300 628Z', c.extra)}${shape('M380 900C420 800 560 860 620 780S712 740 718 700A220 220 0 0 1 380 904Z', c.deep, 'fill-opacity=".45"')}
    ${group(`${box(446, 420, 108, 92, c.light)}${shape('M430 424L500 356L570 424Z', c.accent)}${box(482, 450, 36, 62, c.deep)}${box(534, 374, 16, 40, c.deep)}${circle(506, 482, 4, c.accent)}`, `rotate(${turn} 500 720)`)}
    ${circle(820, 470, 44, c.accent)}${circle(840, 458, 40, c.ground)}${stroke(`M168 720C330 ${810 + turn} 670 ${810 + turn} 832 720`, c.accent, 12)}`
}

/** Hills under the sun. */
export const meadow: Scene = (c, k) =>
  `${ground(c.ground)}${circle(k.between(300, 700), 500, 140, c.accent)}${swell(700, 30, 500, c.mid)}${swell(800, 26, 420, c.extra, 90)}${swell(900, 20, 460, c.deep, 30)}`
