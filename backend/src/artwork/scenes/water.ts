/*
 * Composes six sea, shore and desert pictures as SVG strings from a palette and a random source.
 * Depth comes from painting order: sky and far water first, then the subject, then nearer waves or
 * dunes that cover its lower part. The random draws shift or tilt parts of an otherwise fixed
 * picture. The ship's own drawing comes from the steamer module, and the scene only places it.
 */
import {blend, box, circle, each, ellipse, ground, group, ring, type Scene, shape, stroke, swell} from '../shapes.ts'
import {steamer} from '../steamer.ts'

/** A lit ship under the moon. */
export const ferry: Scene = (c, k) => {
  const moon = k.between(600, 780)
  const ship = k.between(-60, 60)
  // Rounds down to a whole number from 0 to 5, which is handed on to the steamer.
  const lit = Math.floor(k.between(0, 6))
  // The ship goes between the far wave and the three nearer ones, so it appears to sit in the
  // water. Each reflection starts 9 further right and is 18 shorter than the one above, which
  // keeps all five centred under the moon wherever it is.
  return `${blend('sky', c.deep, c.mid)}${ground('url(#sky)')}
    ${circle(moon, 520, 165, c.extra)}${circle(moon, 520, 165, c.light, 'fill-opacity=".35"')}
    ${swell(700, 12, 380, c.ground)}
    ${group(steamer(c, lit), `translate(${ship} 0)`)}
    ${swell(765, 13, 340, c.mid, 90)}${swell(815, 14, 420, c.ground, 200)}${swell(885, 14, 360, c.deep, 30)}
    ${each(5, i => stroke(`M${moon - 70 + i * 9} ${792 + i * 34}h${140 - i * 18}`, c.extra, 9))}`
}

/** A large wave made of circles. */
export const breaker: Scene = (c, k) => {
  const lean = k.between(-30, 30)
  // The discs share a centre and shrink from 470 to 98, so each leaves a band of the one before;
  // painted the other way round, only the largest would show. The swells then hide the lower half.
  return `${ground(c.accent)}${circle(850, 440, 96, c.light)}
    ${group(
      each(7, i => circle(330, 810, 470 - i * 62, [c.deep, c.ground, c.mid, c.light][i % 4] as string)),
      `translate(${lean} 0)`,
    )}
    ${swell(790, 30, 520, c.deep, 120)}${swell(860, 26, 460, c.ground, 300)}${swell(930, 22, 500, c.mid, 80)}`
}

/** Shells and starfish on a beach. */
export const wrack: Scene = (c, k) => {
  // The grooves fan out from one point at the base. The middle one is 14 longer and its neighbours
  // 8, to follow the rounded edge of the shell.
  const shell = (x: number, y: number, size: number, turn: number, fill: string) =>
    group(
      `${shape('M0 60C-70 50-86-30 0-60C86-30 70 50 0 60Z', fill)}${each(5, i => stroke(`M0 52L${-48 + i * 24} ${-34 - (i === 2 ? 14 : i % 2 ? 8 : 0)}`, c.deep, 5, 'stroke-opacity=".55"'))}`,
      `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
    )
  const turn = k.between(-40, 40)
  // The wave offset is a second draw, made after the turn, so swapping them changes the picture
  // for a seed. The shells turn in opposite directions. Five arms at steps of 72 degrees close the
  // starfish, and they turn around its centre only because they are drawn at the origin.
  return `${ground(c.extra)}${swell(840, 34, 700, c.mid, k.between(0, 300))}${swell(880, 30, 620, c.ground, 160)}${swell(945, 24, 560, c.deep, 50)}
    ${shell(250, 620, 1.55, turn - 12, c.accent)}${shell(735, 560, 1.05, 24 - turn, c.light)}
    ${circle(500, 690, 44, c.ground)}${circle(500, 690, 22, c.extra)}${ellipse(440, 500, 42, 26, c.deep, `transform="rotate(${turn} 440 500)"`)}
    ${group(
      each(5, i => shape('M0 0L-17-62L0-84L17-62Z', c.deep, `transform="rotate(${i * 72})"`)),
      `translate(615 700) rotate(${turn})`,
    )}
    ${ellipse(840, 720, 50, 30, c.light)}${circle(120, 745, 18, c.light)}${circle(345, 770, 15, c.deep)}`
}

/** A whale blowing water. */
export const whale: Scene = (c, k) => {
  const drops = k.between(0, 20)
  // Shared by the opaque wave and the pale tint on top of it, which must match exactly to look
  // like one surface.
  const shift = k.between(0, 200)
  // The jets start at a fixed point and only their upper parts rise: with drops at 20 the middle
  // one ends at 280 instead of 300.
  return `${ground(c.ground)}${circle(820, 400, 80, c.extra)}${group(
    `
    ${shape('M110 640C110 470 260 400 450 400C640 400 730 520 800 560C850 588 880 540 870 470C930 500 940 560 920 610C890 720 760 800 480 800C260 800 110 760 110 640Z', c.deep)}
    ${shape('M128 690C240 730 420 730 560 690C500 790 360 806 300 790C200 776 140 740 128 690Z', c.light)}
    ${shape('M868 478C820 450 776 452 750 480C790 520 846 520 868 478ZM868 478C884 430 926 408 962 420C958 470 914 500 868 478Z', c.deep)}
    ${circle(262, 590, 17, c.light)}${circle(258, 592, 8, c.deep)}${circle(300, 652, 26, c.accent, 'fill-opacity=".8"')}
    ${stroke(`M400 385C400 ${330 - drops} 350 ${310 - drops} 320 ${330 - drops}M400 385C400 ${320 - drops} 450 ${300 - drops} 482 ${322 - drops}M400 385V${300 - drops}`, c.light, 16)}`,
    'translate(0 90) scale(1 .96)',
  )}
    ${swell(830, 20, 300, c.ground, shift)}${swell(830, 20, 300, c.light, shift, 'fill-opacity=".35"')}${swell(910, 18, 340, c.light, 120, 'fill-opacity=".6"')}`
}

/** Dunes with a line of small camels. */
export const dunes: Scene = (c, k) => {
  const walk = k.between(0, 120)
  // Each camel's height is worked out from the same distance as its x, so the line rises and dips
  // as it walks. With walk at 0 the second stands at 262, about 598.5. The dunes painted later lie
  // in front.
  return `${ground(c.accent)}${circle(690, 500, 190, c.light)}
    ${shape('M-20 700C220 520 420 560 620 680S900 740 1020 640V1020H-20Z', c.mid)}
    ${each(4, i => group(`${shape('M0 0C4-22 18-24 24-10C30-26 44-24 48-4L52-30C54-40 66-40 70-34L60-28L58 2V34H52V10H12V34H6V6Z', c.deep)}`, `translate(${170 + walk + i * 92} ${598 - 10 * Math.sin((walk + i * 92) / 90) + i * 9}) scale(1)`))}
    ${shape('M-20 860C200 700 380 720 520 790S840 900 1020 720V1020H-20Z', c.ground)}${shape('M1020 720C840 880 660 850 520 790C640 880 700 940 720 1020H1020Z', c.extra)}
    ${shape('M-20 960C160 880 420 890 560 1020H-20Z', c.deep)}`
}

/** A lighthouse and its two beams. */
export const beacon: Scene = (c, k) => {
  const turn = k.between(-9, 9)
  // Both beams turn as one group around the lamp, so they stay in line. They end far outside the
  // canvas, at -300 and 1300, so no cut end shows when they tilt. The tower covers the point where
  // they meet.
  return `${ground(c.deep)}${each(14, i => circle((i * 379) % 1000, 120 + ((i * 223) % 480), 3 + (i % 3), c.light, 'fill-opacity=".7"'))}
    ${group(`${shape('M500 470L-300 320V600Z', c.accent, 'fill-opacity=".9"')}${shape('M500 470L1300 340V620Z', c.accent, 'fill-opacity=".9"')}`, `rotate(${turn} 500 470)`)}
    ${shape('M430 850L455 520H545L570 850Z', c.light)}${shape('M439 740L446 640H554L561 740Z', c.extra)}${box(440, 505, 120, 22, c.ground)}${box(462, 432, 76, 74, c.accent)}
    ${shape('M450 432L500 380L550 432Z', c.ground)}${ring(500, 470, 54, c.light, 8, 'stroke-opacity=".5"')}
    ${shape('M250 870C330 800 420 830 500 820S700 800 780 880V1020H250Z', c.ground)}${swell(880, 16, 300, c.mid, 60)}${swell(940, 16, 360, c.ground, 10)}`
}
