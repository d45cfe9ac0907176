/*
 * Describes a small fiction show that accompanies a product and has no hosts.
 */
import type {ShowSource} from '../sources.ts'

/**
 * `hosts` is required, so a show without any has an empty list. The three stories are 210, 180 and
 * 150 days old, so nothing here is recent.
 */
export const theLanternShop: ShowSource = {
  id: '1008',
  title: 'The Lantern Shop',
  description: 'Stories to go with the lamp on your bedside table. Each one lasts as long as its battery.',
  genres: ['fiction'],
  hosts: [],
  art: {scene: 'shopFront', colours: ['moss', 'night'], face: 'serif'},
  popularity: 35,
  minutes: [6, 9],
  productTieIn: true,
  episodes: {
    newest: 150,
    every: 30,
    list: [
      ['The Red One', 'It was made for a railway and still expects a train.'],
      ['The One with the Dent', 'Everybody who picks it up turns the dent to the wall. Tonight it gets to tell the story.'],
      ['The Smallest', 'It’s no bigger than a plum, and it has seen a whole ship home.'],
    ],
  },
}
