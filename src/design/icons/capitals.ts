type Stroke = [x: number, y: number, relativePath: string]

// Capitals and digits as SVG paths, 10 high. In badges they are used instead of text because they ignore the font scale.
const letters = {
  A: {
    width: 6.4,
    strokes: [
      [0, 10, 'l3.2-10 3.2 10'],
      [1.1, 6.7, 'h4.2'],
    ],
  },
  B: {width: 5.4, strokes: [[0, 4.8, 'h2.8a2.6 2.6 0 0 1 0 5.2h-2.8v-10h2.7a2.4 2.4 0 0 1 0 4.8']]},
  C: {width: 5.4, strokes: [[5.4, 2.9, 'v-.2a2.7 2.7 0 0 0-5.4 0v4.6a2.7 2.7 0 0 0 5.4 0v-.2']]},
  D: {width: 5.5, strokes: [[0, 0, 'h2.4a3.1 3.1 0 0 1 3.1 3.1v3.8a3.1 3.1 0 0 1-3.1 3.1h-2.4z']]},
  E: {
    width: 4.6,
    strokes: [
      [4.6, 0, 'h-4.6v10h4.6'],
      [0, 4.8, 'h4'],
    ],
  },
  I: {width: 0, strokes: [[0, 0, 'v10']]},
  L: {width: 4.4, strokes: [[0, 0, 'v10h4.4']]},
  M: {width: 7, strokes: [[0, 10, 'v-10l3.5 7 3.5-7v10']]},
  N: {width: 5.6, strokes: [[0, 10, 'v-10l5.6 10v-10']]},
  O: {width: 5.6, strokes: [[0, 2.8, 'a2.8 2.8 0 0 1 5.6 0v4.4a2.8 2.8 0 0 1-5.6 0z']]},
  P: {width: 5.2, strokes: [[0, 10, 'v-10h2.5a2.7 2.7 0 0 1 0 5.4h-2.5']]},
  R: {
    width: 5.4,
    strokes: [
      [0, 10, 'v-10h2.6a2.6 2.6 0 0 1 0 5.2h-2.6'],
      [2.8, 5.2, 'l2.6 4.8'],
    ],
  },
  S: {width: 5.2, strokes: [[5, 2.4, 'a2.4 2.4 0 0 0-2.4-2.4 2.4 2.4 0 0 0-2.5 2.4c0 3.4 5.1 1.7 5.1 5.1a2.5 2.5 0 0 1-2.6 2.5 2.6 2.6 0 0 1-2.6-2.5']]},
  T: {
    width: 5.6,
    strokes: [
      [0, 0, 'h5.6'],
      [2.8, 0, 'v10'],
    ],
  },
  U: {width: 5.5, strokes: [[0, 0, 'v7.2a2.75 2.75 0 0 0 5.5 0v-7.2']]},
  V: {width: 6, strokes: [[0, 0, 'l3 10 3-10']]},
  X: {
    width: 5.8,
    strokes: [
      [0, 0, 'l5.8 10'],
      [5.8, 0, 'l-5.8 10'],
    ],
  },
  Y: {
    width: 6,
    strokes: [
      [0, 0, 'l3 5.2 3-5.2'],
      [3, 5.2, 'v4.8'],
    ],
  },
  '0': {width: 5.2, strokes: [[0, 2.6, 'a2.6 2.6 0 0 1 5.2 0v4.8a2.6 2.6 0 0 1-5.2 0z']]},
  '1': {width: 2.3, strokes: [[0, 1.9, 'l2.3-1.9v10']]},
  '2': {width: 5.2, strokes: [[0.1, 2.5, 'a2.5 2.5 0 0 1 5 .1c0 2.4-5.1 4.6-5.1 7.4h5.2']]},
  '3': {
    width: 5.2,
    strokes: [
      [0.2, 2, 'a2.4 2.4 0 0 1 4.7.35 2.35 2.35 0 0 1-2.35 2.35h-.75'],
      [2.5, 4.7, 'a2.65 2.65 0 0 1 0 5.3 2.6 2.6 0 0 1-2.5-2.1'],
    ],
  },
  '4': {width: 5.4, strokes: [[3.9, 10, 'v-10l-3.9 6.9h5.4']]},
  '5': {width: 5, strokes: [[4.6, 0, 'h-3.9l-.5 4.7a3.2 3.2 0 0 1 4.8 2.2 3.1 3.1 0 0 1-5 1.9']]},
  '6': {width: 5.2, strokes: [[4.2, 0, 'c-2.6 1.6-4.2 4.4-4.2 7.4a2.6 2.6 0 1 0 2.6-2.6c-1 0-1.9.5-2.4 1.3']]},
  '7': {width: 5.2, strokes: [[0, 0, 'h5.2l-3.4 10']]},
  '8': {
    width: 5.6,
    strokes: [
      [2.8, 4.4, 'a2.2 2.2 0 1 1 .01 0'],
      [2.8, 4.4, 'a2.8 2.8 0 1 0 .01 0'],
    ],
  },
  '9': {width: 5.2, strokes: [[1, 10, 'c2.6-1.6 4.2-4.4 4.2-7.4a2.6 2.6 0 1 0-2.6 2.6c1 0 1.9-.5 2.4-1.3']]},
  ' ': {width: 1.5, strokes: []},
} satisfies Record<string, {width: number; strokes: Stroke[]}>

const GAP = 2.6

/** A type check that `letters` has every character of the word. */
export type Drawable<Word extends string> = Word extends `${infer First}${infer Rest}`
  ? First extends Character
    ? Drawable<Rest> extends never
      ? never
      : Word
    : never
  : Word
type Character = `${keyof typeof letters}`

/** The SVG path of a word and its width, at a height of 10. */
export function wordOutline<Word extends string>(word: Drawable<Word>) {
  let x = -GAP
  let d = ''
  for (const character of word) {
    const letter = letters[character as keyof typeof letters]
    x += GAP
    for (const [left, top, path] of letter.strokes) d += `M${(x + left).toFixed(2)} ${top}${path}`
    x += letter.width
  }
  return {d, width: x}
}
