/*
 * Describes a weekly children's show with twelve plain episodes, none of which overrides a
 * default.
 */
import type {ShowSource} from '../sources.ts'

/**
 * The newest episode is 3 days old and the first 3 + 11 × 7 = 80. These ages count back from the
 * end of the list, so a story added there becomes the newest and makes each of the others a week
 * older. `childFriendly` is set for the whole show, as the details of an episode have no such
 * option. Apostrophes in the texts are typographic; a straight one would end the single-quoted
 * string.
 */
export const otterAndOwl: ShowSource = {
  id: '1003',
  title: 'Otter and Owl',
  description: `Otter gets up when Owl goes to bed. That leaves them one hour a day for adventures, and they use all of it.

Gentle stories with songs, for listeners from three to six and whoever is driving.`,
  genres: ['kids-family'],
  hosts: ['pia-lindqvist'],
  art: {scene: 'otterAndOwl', colours: ['meadow', 'citrus'], face: 'soft'},
  keywords: ['bedtime', 'songs', 'animals'],
  frequency: 'weekly',
  popularity: 760,
  minutes: [11, 16],
  childFriendly: true,
  videoTrailer: true,
  episodes: {
    newest: 3,
    every: 7,
    list: [
      ['The Hour in the Middle', 'Otter is just awake and Owl is nearly asleep. That is exactly long enough to become friends.'],
      ['A Hat for the Moon', 'Owl is sure that the moon looks cold. Otter knows where there is some wool.'],
      ['The Very Loud Frog', 'He sings all night and he sings all day, and he is only practising.'],
      ['Otter Can’t Find Her Stone', 'It is round and grey and it was here. There are quite a lot of stones in a river.'],
      ['Owl Counts to a Hundred', 'Sixty-one, sixty-two, and then a leaf falls down and he has to start again.'],
      ['The Bridge Made of Yes', 'The old log has floated away. Everybody has a different idea, and all of them are needed.'],
      ['Somebody Else’s Puddle', 'The best puddle in the wood belongs to a toad. The toad would like to be asked.'],
      ['Snail Post', 'There is a letter on its way. It has been on its way since the spring.'],
      ['The Day It Rained Upwards', 'Otter stands on her head and the whole river changes its mind.'],
      ['Hush, Said the Reeds', 'A small sound is lost in the dark. To find it, everybody must be quieter than it is.'],
      ['Owl Stays Up Late', 'That means he is awake in the morning. It’s very bright, and there are ducks.'],
      ['Goodnight, Other Bank', 'Across the water somebody waves back. Otter thinks it looks like her, but shorter.'],
    ],
  },
}
