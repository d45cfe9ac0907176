/*
 * Draws eleven pictures of objects, patterns and animals as SVG strings from a palette and a
 * random source. Most take a single random value; the bar chart and the tile pattern take many,
 * and there the order and number of draws decide the result. Repeated parts such as tiles, reels,
 * tally groups, wings and eyes are built by small local functions or reused strings, then placed
 * by coordinates or a transform. Painting follows the order of the text, so parts that cover a
 * joint or a pivot come late.
 */
import {box, circle, each, eachOf, ellipse, ground, group, ring, type Scene, shape, stroke} from '../shapes.ts'

/** Sunrise over ruled paper. */
export const ledger: Scene = (c, k) => {
  // Seven draws taken before any markup, one height for each bar.
  const bars = Array.from({length: 7}, () => k.between(60, 330))
  // Subtracting the height from 900 makes the bars grow upwards from one line: a bar of 200 starts
  // at 700 and ends at 900. The dark baseline follows them and covers their feet.
  return `${ground(c.ground)}${each(13, i => stroke(`M-10 ${440 + i * 46}H1010`, c.extra, 3, 'stroke-opacity=".7"'))}${shape('M220 900A280 280 0 0 1 780 900Z', c.accent)}
    ${eachOf(bars, (bar, i) => box(96 + i * 120, 900 - bar, 84, bar, i % 3 === 1 ? c.deep : c.mid))}${box(-10, 896, 1020, 14, c.deep)}${stroke('M70 440V1010', c.accent, 4)}`
}

/** Tiles of five shapes, one for each weekday. They differ in every episode. */
export const fiveDays: Scene = (c, k) => {
  const fills = [c.deep, c.mid, c.accent, c.light, c.extra]
  // Uses four draws in a fixed order: back, front, form and rotation. An added or removed draw
  // changes all tiles after it for the same seed.
  const tile = (x: number, y: number, size: number) => {
    const back = k.pick(fills)
    // Leaving out the background colour keeps the form visible. The palette needs at least two
    // different colours, or nothing is left to pick from.
    const front = k.pick(fills.filter(fill => fill !== back))
    // All seven forms are built before one is chosen, so none of them may make a draw of its own.
    // They fit a square from -50 to 50, which lets any quarter turn work.
    const form = k.pick([
      circle(0, 0, 50, front),
      shape('M-50 50A100 100 0 0 1 50-50V50Z', front),
      shape('M-50-50H50L-50 50Z', front),
      shape('M-50 0A50 50 0 0 1 50 0Z', front) + shape('M-50 50A50 50 0 0 1 50 50Z', front),
      box(-50, -50, 50, 100, front),
      ring(0, 0, 32, front, 18),
      each(4, i => box(-50 + i * 28, -50, 14, 100, front)),
    ])
    // The background is 101 wide instead of 100, so at size 200 it reaches 1 unit past the tile on
    // each side and covers hairline gaps between neighbours. Adding half the size places the
    // centre, which the form is drawn around.
    return group(
      `${box(-50.5, -50.5, 101, 101, back, 0, 'shape-rendering="crispEdges"')}${form}`,
      `translate(${x + size / 2} ${y + size / 2}) rotate(${k.pick([0, 90, 180, 270])}) scale(${size / 100})`,
    )
  }
  // Five columns by three rows fill the canvas from y 400 down; tile 7 sits at 400, 600.
  return `${ground(c.ground)}${each(15, i => tile((i % 5) * 200, 400 + Math.floor(i / 5) * 200, 200))}`
}

/** A vinyl record with the night sky as its label. */
export const record: Scene = (c, k) => {
  const turn = k.between(0, 360)
  // Groove radii fall from 400 to 184 and so stay outside the label of 140. The sheen turns by an
  // eighth of the angle, at most 45 degrees, while the crescent on the label makes the full turn.
  // The label covers the sheen's point at the centre.
  return `${ground(c.ground)}${circle(640, 700, 420, c.deep)}${each(7, i => ring(640, 700, 400 - i * 36, i % 3 ? c.mid : c.extra, 3, 'stroke-opacity=".75"'))}
    ${shape('M640 700L1020 560A405 405 0 0 1 1040 760Z', c.extra, `fill-opacity=".2" transform="rotate(${turn / 8} 640 700)"`)}${circle(640, 700, 140, c.accent)}${shape('M640 560a140 140 0 0 1 0 280a180 180 0 0 0 0-280Z', c.light, `transform="rotate(${turn} 640 700)"`)}${circle(640, 700, 14, c.deep)}
    ${stroke('M130 470L330 560L420 760', c.light, 20)}${circle(130, 470, 44, c.light)}${circle(130, 470, 18, c.deep)}${box(396, 740, 52, 70, c.accent, 8, 'transform="rotate(-24 420 775)"')}`
}

/** A half-played cassette. */
export const cassette: Scene = (c, k) => {
  const played = k.between(0, 40)
  // The teeth start at the hub's edge, 46 above the centre, and are turned in steps of 60 degrees.
  // The amount played is added to the angle, so the hubs turn as the tape moves.
  const reel = (x: number, size: number) =>
    `${circle(x, 660, size, c.mid)}${circle(x, 660, 46, c.light)}${each(6, i => box(x - 7, 614, 14, 22, c.deep, 3, `transform="rotate(${i * 60 + played} ${x} 660)"`))}`
  // What the left reel gains the right one loses, so the radii always add up to 162: at 10 they
  // are 72 and 90. The right one stays above 60 and never shrinks behind its hub of 46.
  return `${ground(c.ground)}${group(
    `${box(120, 440, 760, 480, c.deep, 36)}${box(160, 476, 680, 330, c.accent, 20)}${box(160, 476, 680, 56, c.light, 20)}${box(160, 512, 680, 20, c.light)}${stroke('M200 506H560', c.deep, 7)}
    ${box(260, 560, 480, 200, c.deep, 100)}${reel(360, 62 + played)}${reel(640, 100 - played)}${shape('M270 920L300 830H700L730 920Z', c.mid)}${circle(380, 880, 14, c.deep)}${circle(620, 880, 14, c.deep)}${circle(156, 880, 10, c.mid)}${circle(844, 880, 10, c.mid)}`,
    'rotate(-6 500 680)',
  )}`
}

/** A clock. */
export const clock: Scene = (c, k) => {
  // Not rounded, so the hand can stand between two marks: 2.5 gives 75 degrees.
  const hour = k.between(0, 11)
  // The second hand is kept 118 degrees ahead of the first, so the two never cover each other.
  // Marks 0, 3, 6 and 9 are the long ones. The middle disc comes after the hands to cover their
  // ends.
  return `${ground(c.ground)}${group(
    `${circle(500, 690, 330, c.deep)}${circle(500, 690, 286, c.light)}${each(12, i => box(491, 424, 18, i % 3 ? 26 : 54, c.deep, 4, `transform="rotate(${i * 30} 500 690)"`))}
    ${shape('M486 700L500 470L514 700Z', c.accent, `transform="rotate(${hour * 30} 500 690)"`)}${shape('M488 700L500 510L512 700Z', c.deep, `transform="rotate(${hour * 30 + 118} 500 690)"`)}${circle(500, 690, 52, c.deep)}${circle(500, 678, 18, c.accent)}${shape('M490 684H510L518 722H482Z', c.accent)}`,
    'translate(0 50)',
  )}`
}

/** Two overlapping speech bubbles. */
export const voices: Scene = (c, k) => {
  const nudge = k.between(-24, 24)
  // The bubbles move in opposite directions, so a nudge of 24 brings them 48 closer. The dots and
  // lines use the same signs as their own bubble; otherwise the text would slide out of it.
  return `${ground(c.ground)}${shape(`M110 640A230 230 0 1 1 340 870H150L190 800A228 228 0 0 1 110 640Z`, c.accent, `transform="translate(${nudge} 0)"`)}
    ${group(`${shape('M890 700A230 230 0 1 0 660 930H860L814 862A228 228 0 0 0 890 700Z', c.mid)}`, `translate(${-nudge} 0)`)}
    ${shape('M500 540A230 230 0 0 1 500 804A230 230 0 0 1 500 540Z', c.light)}${each(3, i => circle(240 + i * 60 + nudge, 650, 17, c.deep))}${stroke(`M${640 - nudge} 690h140M${640 - nudge} 740h90`, c.light, 18)}`
}

/** Tally marks. */
export const tally: Scene = (c, k) => {
  const lean = k.between(-3, 3)
  // Four strokes 44 apart and a slanting one make a group of five. The slant runs from 30 before
  // the first stroke to 34 past the last, so it crosses all four.
  const mark = (x: number, y: number, colour: string) =>
    `${each(4, i => stroke(`M${x + i * 44} ${y}L${x + i * 44 + lean * 3} ${y + 150}`, colour, 20))}${stroke(`M${x - 30} ${y + 120}L${x + 166} ${y + 26}`, c.accent, 20)}`
  // Three full groups and three loose strokes count to 18. The loose ones are paler and have no
  // slant, as their group is unfinished.
  return `${ground(c.ground)}${box(150, 440, 700, 640, c.deep, 14, 'transform="rotate(5 500 700)"')}${box(130, 430, 700, 640, c.light, 14, 'transform="rotate(-3 500 700)"')}
    ${mark(220, 510, c.deep)}${mark(560, 510, c.deep)}${mark(220, 740, c.deep)}${each(3, i => stroke(`M${560 + i * 44} 740V890`, c.mid, 20))}`
}

/** The bends of a running track. */
export const lanes: Scene = (c, k) => {
  // Gives lanes 0 to 4 of the six. In the innermost, the runner's centre would lie at about 1034,
  // below the canvas.
  const runner = Math.floor(k.between(0, 5))
  // Lanes are as wide as their spacing of 104, so they touch, and the white lines sit on their
  // edges: 720 + 52 is 772. The runner stands mid-lane at 0.62 radians; lane 0 gives about 706,
  // 732. The sine is subtracted because y grows downwards.
  return `${ground(c.ground)}${each(6, i => ring(120, 1150, 720 - i * 104, i % 2 ? c.mid : c.accent, 104))}${each(7, i => ring(120, 1150, 772 - i * 104, c.light, 6))}
    ${circle(120 + (720 - runner * 104) * Math.cos(0.62), 1150 - (720 - runner * 104) * Math.sin(0.62), 36, c.deep)}${ellipse(880, 900, 70, 70, c.extra)}${ellipse(880, 900, 40, 40, c.ground)}`
}

/** A rib cage. */
export const ribs: Scene = (c, k) => {
  const breath = k.between(0, 26)
  // Left and right ribs mirror each other around 500, so breath is subtracted on one side and
  // added on the other. The first pair is drawn 40 closer to the spine, and the signs must stay
  // opposite there too. The spine blocks come last, over the line where the ribs meet.
  return `${ground(c.ground)}${circle(500, 700, 330, c.extra)}${each(6, i => stroke(`M500 ${500 + i * 74}C${380 - breath - (i === 0 ? -40 : 0)} ${470 + i * 74} ${270 - breath} ${540 + i * 70} ${290 - breath + i * 14} ${620 + i * 58}M500 ${500 + i * 74}C${620 + breath - (i === 0 ? 40 : 0)} ${470 + i * 74} ${730 + breath} ${540 + i * 70} ${710 + breath - i * 14} ${620 + i * 58}`, i % 2 ? c.accent : c.light, 34))}
    ${each(8, i => box(470, 446 + i * 70, 60, 50, c.deep, 16))}`
}

/** A butterfly of quarter circles. */
export const butterfly: Scene = (c, k) => {
  const beat = k.between(0.82, 1)
  // Only the right side is drawn, from the body outwards at 0, so that it can be flipped in place.
  const wing = `${shape('M0 0V-290A290 290 0 0 1 290 0Z', c.accent)}${shape('M0 0V-180A180 180 0 0 1 180 0Z', c.extra)}${circle(150, -112, 30, c.light)}${shape('M0 0H220A220 220 0 0 1 0 220Z', c.mid)}${shape('M0 0H120A120 120 0 0 1 0 120Z', c.light)}`
  // Both wings share the beat, one with a negative scale, which keeps them symmetrical. The body
  // is painted after them and covers the seam.
  return `${ground(c.ground)}${circle(790, 420, 56, c.extra)}${group(`${group(wing, `scale(${beat} 1)`)}${group(wing, `scale(${-beat} 1)`)}${box(-17, -170, 34, 380, c.deep, 17)}${stroke('M0-170C-10-260-60-290-100-300M0-170C10-260 60-290 100-300', c.deep, 9)}`, 'translate(480 700) rotate(-14)')}`
}

/** An otter and an owl on a riverbank. */
export const otterAndOwl: Scene = (c, k) => {
  // Calls the generator directly for a number from 0 up to 1, so a wink comes up about four times
  // in ten.
  const wink = k() > 0.6
  const eye = (x: number, y: number, size: number, closed: boolean) =>
    closed
      ? stroke(`M${x - size} ${y}Q${x} ${y + size} ${x + size} ${y}`, c.deep, 12)
      : `${circle(x, y, size, c.deep)}${circle(x + size * 0.3, y - size * 0.34, size * 0.34, c.light)}`
  // Only the otter's right-hand eye can close; the other is passed a fixed false. Feather rows
  // hold 4, 3 and 4 arcs, and the odd row is shifted by 35, half the spacing, to sit between its
  // neighbours.
  return `${ground(c.ground)}${circle(500, 470, 120, c.extra)}
    ${ellipse(118, 640, 34, 40, c.mid)}${ellipse(462, 640, 34, 40, c.mid)}${shape('M70 1020C60 900 96 860 104 760C90 560 190 500 290 500S490 560 476 760C484 860 520 900 510 1020Z', c.mid)}${shape('M150 1020C140 930 190 880 290 880S440 930 430 1020Z', c.light)}
    ${ellipse(290, 752, 136, 84, c.light)}${shape('M252 690H328C336 726 312 742 290 744C268 742 244 726 252 690Z', c.deep)}${stroke('M290 744V770M290 770Q262 798 230 782M290 770Q318 798 350 782', c.deep, 9)}${stroke('M176 742L84 724M176 768L86 778M404 742L496 724M404 768L494 778', c.light, 6)}${eye(208, 626, 21, false)}${eye(372, 626, 21, wink)}
    ${shape('M520 1020V640L560 500L650 560H810L900 500L940 640V1020Z', c.deep)}${circle(642, 680, 98, c.light)}${circle(818, 680, 98, c.light)}${circle(642, 680, 56, c.extra)}${circle(818, 680, 56, c.extra)}${circle(642, 680, 30, c.deep)}${circle(818, 680, 30, c.deep)}${circle(652, 670, 10, c.light)}${circle(828, 670, 10, c.light)}${shape('M730 720L698 760L730 820L762 760Z', c.accent)}
    ${each(3, row => each(4 - (row % 2), i => shape(`M${600 + i * 70 + (row % 2) * 35} ${860 + row * 50}a30 30 0 0 0 60 0Z`, c.ground, 'fill-opacity=".55"')))}`
}
