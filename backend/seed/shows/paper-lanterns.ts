/*
 * Describes a show that is still to come and has nothing but two trailers.
 */
import type {ShowSource} from '../sources.ts'

/**
 * With neither `seasons` nor `episodes`, the trailers in `extras` are all there is to play. That
 * is why `minutes` is as short as two to three. The second trailer is 2 days old, the first 30.
 */
export const paperLanterns: ShowSource = {
  id: '1004',
  title: 'Paper Lanterns',
  description: `In the autumn of 1931 a town let go of four thousand lanterns on one night. Three days later some of them came back.

A new history series by Wen Adeyemi, told from letters, ship’s logs and one very patient museum.`,
  genres: ['history', 'entertainment-culture'],
  hosts: ['wen-adeyemi'],
  art: {scene: 'lanterns', colours: ['lantern', 'night'], face: 'serif'},
  keywords: ['coming soon'],
  order: 'serialized',
  videoTrailer: true,
  seasonality: 'mini_series',
  frequency: 'limited',
  popularity: 180,
  minutes: [2, 3],
  extras: {
    newest: 2,
    every: 28,
    list: [
      ['Coming This Season', 'Four thousand lights go up, and a boy on the roof of the post office counts them.', {type: 'trailer'}],
      [
        'One Came Back',
        'It was found in a fishing net eleven hundred kilometres away. It was still folded, and there was something written inside.',
        {type: 'trailer'},
      ],
    ],
  },
}
