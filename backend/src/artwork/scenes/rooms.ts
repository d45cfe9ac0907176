/*
 * Builds ten pictures of rooms, buildings and table settings as SVG strings from a palette and a
 * random source. Each scene makes exactly one random draw, stores it first and uses it to move or
 * recolour a few details, while the rest of the composition is fixed. Later elements cover earlier
 * ones, so backgrounds come first and objects in front last. Several shapes depend on this to hide
 * joints, feet or cut edges, so the order of the pieces matters as much as their coordinates.
 */
import {blend, box, circle, each, ellipse, ground, group, ring, type Scene, shape, stroke, swell} from '../shapes.ts'

/** An open window by the sea, with a curtain in the wind. */
export const openWindow: Scene = (c, k) => {
  // Negative values blow the curtain to the right and positive ones to the left.
  const wind = k.between(-1, 1)
  // The rail ends of the curtain have no wind term, so it stays hung while the lower points swing:
  // the hem at 110 moves between 80 and 140. The pale fold uses the same factor of 30 at its hem,
  // which keeps its tip on the curtain. The rod comes after the cloth to cover its top edge.
  return `${ground(c.ground)}${group(
    `${box(300, 360, 520, 560, c.light)}${box(330, 390, 460, 500, c.mid)}
    ${circle(600, 580, 92, c.extra)}${group(`${shape('M330 690H790V890H330Z', c.deep, 'fill-opacity=".85"')}${stroke('M380 740h90M540 770h130M430 820h150M650 835h70', c.mid, 8)}`, '')}
    ${stroke('M560 390V890', c.light, 22)}${stroke('M330 640H790', c.light, 16)}
    ${shape(`M290 330H470C450 480 ${380 - wind * 50} 560 ${350 - wind * 70} 660C${310 - wind * 90} 790 ${180 - wind * 60} 800 ${110 - wind * 30} 900C130 720 250 600 290 330Z`, c.accent)}
    ${shape(`M290 330H370C360 500 ${300 - wind * 40} 590 ${262 - wind * 50} 690C230 770 160 820 ${110 - wind * 30} 900C130 720 250 600 290 330Z`, c.light, 'fill-opacity=".28"')}
    ${stroke('M250 330H880', c.deep, 18)}${circle(245, 330, 20, c.deep)}${circle(885, 330, 20, c.deep)}${box(270, 905, 580, 34, c.deep, 6)}`,
    'translate(26 68) scale(.95)',
  )}`
}

/** A house at night with one lit window. */
export const facade: Scene = (c, k) => {
  // The upper end is exclusive, so rounding down gives 0 to 19, one number for each window.
  const lit = Math.floor(k.between(0, 20))
  // Adding 7 and wrapping at 20 can't land on the same window, and it costs no second draw: 15
  // gives 2.
  const second = (lit + 7) % 20
  // The index runs along rows of five, so window 7 is column 2 of row 1, at 454, 618. The stars
  // are painted last but stay above the roof, since their y is at most 389 and the roof begins at
  // 410.
  return `${ground(c.deep)}${shape('M770 262a62 62 0 1 0 84 84a76 76 0 0 1-84-84Z', c.accent)}
    ${box(130, 430, 740, 600, c.ground)}${box(100, 410, 800, 34, c.mid)}
    ${each(20, i => {
      const x = 190 + (i % 5) * 132
      const y = 490 + Math.floor(i / 5) * 128
      const on = i === lit
      return `${box(x, y, 84, 92, on ? c.accent : i === second ? c.extra : c.deep, 4)}${stroke(`M${x + 42} ${y}v92M${x} ${y + 44}h84`, on ? c.light : c.ground, 6)}`
    })}
    ${each(9, i => circle((i * 331 + 90) % 1000, 270 + ((i * 127) % 120), 4, c.light, 'fill-opacity=".8"'))}`
}

/** A pot in a brick kiln. */
export const kiln: Scene = (c, k) => {
  const sway = k.between(-16, 16)
  // Odd rows shift by 75, half the brick spacing of 150, to stagger the joints. The outer flame
  // adds the sway and the inner one subtracts it, so their tips lean apart: at 16 the middle tips
  // sit at 516 and 494. Their bases are fixed at the bottom edge.
  return `${ground(c.ground)}${each(8, row => each(8, i => box(-60 + i * 150 + (row % 2) * 75, 330 + row * 88, 140, 78, c.extra, 6, 'fill-opacity=".55"')))}
    ${shape('M190 1020V640A310 310 0 0 1 810 640V1020Z', c.deep)}
    ${shape(`M250 1020C230 800 330 760 ${350 + sway} 560C430 640 440 700 ${500 + sway} 470C570 620 590 690 ${660 + sway} 600C680 760 770 820 750 1020Z`, c.mid)}
    ${shape(`M320 1020C310 880 390 830 ${410 - sway} 700C470 770 480 790 ${510 - sway} 650C560 770 600 800 ${620 - sway} 730C640 850 700 900 680 1020Z`, c.accent)}
    ${shape('M452 690H548V716C540 740 548 752 580 790C626 846 610 930 560 962H440C390 930 374 846 420 790C452 752 460 740 452 716Z', c.light)}${stroke('M414 812H586M404 850H596', c.ground, 12)}`
}

/** A shop front with a striped awning, lanterns in the window. */
export const shopFront: Scene = (c, k) => {
  // Gives 0, 1 or 2, the starting point in the list of lantern colours.
  const order = Math.floor(k.between(0, 3))
  // Adding the order and wrapping at 3 rotates the colours, so all three appear whatever was
  // drawn; order 1 gives light, mid, extra. Eight awning stripes of 97.5 make 780, exactly the
  // width of the bar above them. The arc radius of 48.7 is just under half a stripe, and SVG
  // enlarges a radius that is too small, so the scallops still close.
  return `${ground(c.ground)}${box(130, 470, 740, 560, c.deep)}${box(180, 590, 400, 300, c.accent, 10)}${box(630, 590, 190, 440, c.mid, 10)}${box(656, 620, 138, 190, c.accent, 8)}${circle(660, 850, 12, c.light)}
    ${each(3, i => group(`${stroke('M0-120V-46', c.deep, 6)}${ellipse(0, 0, 46, 52, [c.extra, c.light, c.mid][(i + order) % 3] as string)}${box(-22, -58, 44, 12, c.deep, 3)}${box(-22, 46, 44, 12, c.deep, 3)}`, `translate(${260 + i * 120} ${706 + (i % 2) * 40})`))}
    ${each(8, i => shape(`M${110 + i * 97.5} 450h97.5v110a48.7 48.7 0 0 1-97.5 0Z`, i % 2 ? c.light : c.mid))}${box(110, 420, 780, 40, c.light, 6)}${box(180, 890, 400, 20, c.mid)}`
}

/** A spotlight on an empty stage. */
export const stage: Scene = (c, k) => {
  // Moves only the lamp and the top of the beam; the foot of the beam stays between 240 and 760,
  // so the stool is lit from any position.
  const x = k.between(420, 580)
  // The right curtain is the left one mirrored by x to 1000 - x, so a change to the folds affects
  // both sides.
  return `${ground(c.deep)}${shape(`M${x - 34} 420H${x + 34}L760 860H240Z`, c.accent, 'fill-opacity=".92"')}${shape(`M${x - 60} 350H${x + 60}L${x + 40} 430H${x - 40}Z`, c.mid)}${stroke(`M${x} 352V-20`, c.mid, 10)}${ellipse(500, 860, 300, 66, c.light)}
    ${box(452, 690, 96, 14, c.deep, 4)}${stroke('M464 704L440 850M536 704L560 850M452 780H548', c.deep, 13)}${shape('M456 690V560H470V690Z M530 690V560H544V690Z M456 566H544V600H456Z', c.deep)}
    ${each(2, side => group(`${shape('M-20-20H210C200 300 240 620 170 1020H-20Z', c.ground)}${stroke('M60-20C60 300 80 640 40 1020M130-20C120 320 150 640 104 1020', c.mid, 12)}`, side ? 'translate(1000 0) scale(-1 1)' : ''))}`
}

/** A town hall with columns, steps and a clock. */
export const townHall: Scene = (c, k) => {
  const hand = k.between(0, 360)
  // The accent hand points right at 0 and turns clockwise around the middle of the dial, so 90
  // points down; the other hand is fixed upright. Each column's shading strip ends flush with its
  // right edge, as 196 + 24 equals 160 + 60. The three steps are all centred on 500, so widen them
  // on both sides equally.
  return `${ground(c.ground)}${shape('M120 560L500 350L880 560Z', c.deep)}${circle(500, 486, 46, c.light)}${stroke('M500 486V456', c.deep, 8)}${stroke('M500 486h24', c.accent, 8, `transform="rotate(${hand} 500 486)"`)}
    ${box(120, 566, 760, 40, c.mid)}${each(6, i => `${box(160 + i * 124, 606, 60, 250, c.light)}${box(150 + i * 124, 606, 80, 20, c.accent)}${box(150 + i * 124, 836, 80, 20, c.accent)}${box(196 + i * 124, 626, 24, 210, c.mid, 0, 'fill-opacity=".35"')}`)}
    ${box(100, 856, 800, 44, c.mid)}${box(60, 900, 880, 44, c.deep)}${box(20, 944, 960, 80, c.mid)}${stroke('M500 350V292', c.deep, 8)}${shape('M504 292h70l-17 18 17 18h-70Z', c.accent)}`
}

/** A door that is ajar. */
export const sideDoor: Scene = (c, k) => {
  const spill = k.between(-60, 60)
  // The light stays tied to the threshold between 470 and 720, while both far corners move
  // together and keep it 620 wide. The door leaf reaches down to 900 at its free edge, below the
  // sill at 860, which makes it appear to open towards the viewer.
  return `${ground(c.ground)}${box(-20, 860, 1040, 180, c.deep)}${shape(`M470 860L${240 + spill} 1020H${860 + spill}L720 860Z`, c.accent)}
    ${box(440, 360, 310, 500, c.deep)}${box(470, 390, 250, 470, c.accent)}${shape('M470 390L610 440V900L470 860Z', c.mid)}${shape('M496 436L584 466V620L496 600ZM496 640L584 664V840L496 822Z', c.ground)}${circle(594, 664, 11, c.light)}
    ${circle(840, 470, 34, c.extra)}${shape('M800 470a40 40 0 0 1 80 0Z', c.deep)}${box(130, 650, 150, 210, c.mid, 10)}${each(3, i => box(150, 680 + i * 56, 110, 14, c.deep, 7, 'fill-opacity=".5"'))}${box(118, 632, 174, 30, c.deep, 8)}`
}

/** A table for two, seen from above. */
export const table: Scene = (c, k) => {
  const fork = k.between(-14, 14)
  // The inner ring follows the plate's size: a radius of 128 puts it at 92.2 after rounding.
  const plate = (x: number, y: number, size: number) => `${circle(x, y, size, c.light)}${ring(x, y, size * 0.72, c.extra, 8)}`
  // Sixteen triangles at steps of 22.5 degrees close the full circle, with their tips on the
  // cloth's edge. The fork is rotated before it is moved, so it turns around its own origin,
  // between -24 and 4 degrees.
  return `${ground(c.ground)}${group(
    `${circle(500, 712, 410, c.deep, 'fill-opacity=".35"')}${circle(500, 680, 400, c.accent)}${each(16, i => shape('M500 280L530 330H470Z', c.light, `transform="rotate(${i * 22.5} 500 680)"`))}
    ${plate(370, 640, 128)}${plate(668, 720, 112)}${circle(370, 640, 54, c.mid)}${shape('M370 604a36 36 0 0 1 36 36h-72a36 36 0 0 1 36-36Z', c.extra)}
    ${group(stroke('M0 0V190M-20-60V-10Q-20 6 0 6Q20 6 20-10V-60M0-60V0', c.deep, 11), `translate(205 620) rotate(${-10 + fork})`)}
    ${circle(560, 500, 46, c.deep)}${circle(560, 500, 32, c.mid)}${circle(520, 850, 30, c.light)}${circle(520, 850, 13, c.extra)}`,
    'translate(0 70)',
  )}`
}

/** A steaming glass of tea. */
export const tea: Scene = (c, k) => {
  const drift = k.between(-30, 30)
  // Each wisp starts at a fixed point above the glass and only its later points drift, so the
  // steam bends without leaving the tea. A wave height of 0 makes the last swell a straight table
  // edge, which also hides the part of the round background below 900.
  return `${ground(c.ground)}${circle(500, 700, 300, c.accent)}
    ${stroke(`M430 500C${390 + drift} 440 ${470 + drift} 420 ${430 + drift} 390M510 500C${470 + drift} 440 ${560 + drift} 420 ${510 + drift} 366M590 500C${550 + drift} 440 ${630 + drift} 420 ${590 + drift} 390`, c.light, 20)}
    ${shape('M350 540H650L612 860H388Z', c.light, 'fill-opacity=".95"')}${shape('M364 620H636L608 850H392Z', c.mid)}${shape('M364 620H636L631 660H369Z', c.extra)}${stroke('M420 660L440 830', c.light, 12, 'stroke-opacity=".5"')}
    ${ellipse(500, 880, 220, 26, c.deep)}${ellipse(250, 880, 58, 18, c.extra)}${ellipse(250, 868, 58, 18, c.light)}${swell(900, 0, 400, c.deep)}`
}

/** A fried egg with a face. */
export const friedEgg: Scene = (c, k) => {
  // Added to both eyes alike, so they stay 68 apart and look the same way.
  const look = k.between(-12, 12)
  // The handle is painted before the pan and begins at 690, inside the pan's reach of 770, so the
  // join is hidden. It turns around the pan's centre and therefore still points outwards if the
  // angle is changed.
  return `${ground(c.ground)}${blend('handle', c.deep, c.deep)}${group(`${box(690, 640, 460, 74, c.deep, 37)}${circle(1080, 677, 14, c.ground)}`, 'rotate(-24 470 680)')}
    ${circle(470, 680, 300, c.deep)}${circle(470, 680, 258, c.accent)}
    ${shape('M300 640C290 540 400 490 480 520C560 480 680 560 660 660C720 740 640 850 540 830C470 890 350 870 330 790C250 770 250 680 300 640Z', c.light)}
    ${circle(480, 680, 104, c.extra)}${ellipse(446 + look, 668, 9, 13, c.deep)}${ellipse(514 + look, 668, 9, 13, c.deep)}${stroke('M448 716H512', c.deep, 9)}${stroke('M430 640h28M502 640h28', c.deep, 7)}`
}
