import type {Art} from '../src/artwork/covers.ts'

/** Pictures without a record, such as advertisements. `height` is relative to the width. */
export const cardPictures: Record<string, {art: Art; title: string; height: number}> = {
  'winter-timetable': {art: {scene: 'ferry', colours: ['night'], face: 'serif'}, title: 'The Winter Timetable', height: 180 / 350},
  'what-the-fire-kept': {art: {scene: 'kiln', colours: ['clay'], face: 'gothic'}, title: 'What the Fire Kept', height: 180 / 350},
  'letters-to-the-ledger': {art: {scene: 'ledger', colours: ['ledger'], face: 'grotesque'}, title: '', height: 1},
  'deck-plan': {art: {scene: 'ferry', colours: ['lagoon'], face: 'serif'}, title: '', height: 1},
  'button-makes-a-splash': {art: {scene: 'whale', colours: ['meadow'], face: 'soft'}, title: 'Button makes a splash', height: 120 / 350},
  'take-it-with-you': {art: {scene: 'lastCarriage', colours: ['plum'], face: 'soft'}, title: '', height: 1},
  'after-dark-sessions': {art: {scene: 'record', colours: ['lantern'], face: 'gothic'}, title: 'The Midnight Session', height: 1},
  'building-a-ferry': {art: {scene: 'ferry', colours: ['plum'], face: 'serif'}, title: 'A Ferry in a Bathtub', height: 1},
}
