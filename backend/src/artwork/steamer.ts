import {box, each, type Palette, shape, stroke} from './shapes.ts'

/** A small passenger ship; one of its upper windows is lit. */
export const steamer = (c: Palette, lit: number) =>
  `${box(590, 452, 62, 110, c.accent)}${box(590, 476, 62, 20, c.light)}${box(330, 556, 360, 62, c.light)}${box(262, 612, 500, 62, c.light)}
      ${each(6, i => box(352 + i * 56, 576, 30, 24, i === lit ? c.accent : c.ground, 4))}${each(8, i => box(286 + i * 58, 632, 32, 24, c.ground, 4))}
      ${shape('M170 668H850L790 770H244Z', c.deep)}${box(196, 690, 640, 12, c.accent)}${stroke('M300 556V470', c.deep, 8)}`
