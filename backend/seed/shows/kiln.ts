/*
 * Describes a finished investigation in one season of six episodes, meant to be heard in order.
 */
import type {ShowSource} from '../sources.ts'

/**
 * The episodes are in a season, so there is no `episodes` run. Counting back from the last one,
 * they are 40, 47, 54, 61, 68 and 75 days old. “The Apprentice” took the place of an episode with
 * the id in `replaces`. That is a full id, including the show's 1007, unlike `id` in the same
 * details, which leaves the show's part out.
 */
export const kiln: ShowSource = {
  id: '1007',
  title: 'Kiln',
  description: `In 1987 a village pottery burned to the ground, and the only thing in it worth stealing survived. It has been sold four times since, always by the same man.

An investigation in six parts by Ruth Okafor.`,
  genres: ['true-crime', 'mystery'],
  hosts: ['ruth-okafor'],
  art: {scene: 'kiln', colours: ['clay', 'lantern'], face: 'gothic'},
  keywords: ['investigation', 'art'],
  order: 'serialized',
  videoTrailer: true,
  seasonality: 'mini_series',
  frequency: 'limited',
  popularity: 880,
  minutes: [33, 44],
  seasons: [
    {
      title: 'The Moon Jar',
      description: 'One fire, one white jar, and four buyers who each believed they were the first.',
      newest: 40,
      every: 7,
      list: [
        ['A White Jar', 'An auction house calls Ruth Okafor about a crack that is on the wrong side.'],
        ['Thirteen Hundred Degrees', 'The fire brigade’s report says the building was cold by midnight. Pottery kilns are not cold by midnight.'],
        ['The Apprentice', 'She was nineteen, she swept the floor, and she signed the bottom of every bowl with somebody else’s name.', {replaces: '1007903'}],
        ['Four Buyers', 'A dentist, a duke, a museum and a football club. Each has the certificate. Each certificate is real.'],
        ['Glaze', 'A chemist needs a flake the size of a comma. The owner needs to think about it.'],
        ['What the Fire Kept', 'Ruth takes the jar back to the village. Somebody has been keeping its lid.'],
      ],
    },
  ],
}
