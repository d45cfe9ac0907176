/*
 * Describes a calm night-time show that is for subscribers as a whole, with ten episodes and no
 * free one among them.
 */
import type {ShowSource} from '../sources.ts'

/**
 * `exclusive` marks the show and `plusOnly` its episodes. They are separate fields, so a change to
 * the show's access has to consider both. `plusOnly` is set once for the run and holds for all
 * ten, because no entry has details that override it; an episode added without details is for
 * subscribers too. The episodes are 14 days apart, which makes the last one 4 days old and the
 * bakery 4 + 9 × 14 = 130.
 */
export const smallHours: ShowSource = {
  id: '1005',
  title: 'Small Hours',
  description: `For when it’s ten to three and you are up anyway. Josephine Marr visits the people who keep the lights on while everybody else is asleep, and talks to them in a low voice.

There is no news, no music you would have to like, and no ending you need to stay awake for.`,
  genres: ['health-fitness', 'personal-growth-relationships'],
  hosts: ['josephine-marr'],
  art: {scene: 'facade', colours: ['night', 'plum', 'harbour'], face: 'soft'},
  keywords: ['sleep', 'calm', 'night'],
  frequency: 'weekly',
  popularity: 610,
  minutes: [34, 52],
  exclusive: true,
  episodes: {
    newest: 4,
    every: 14,
    plusOnly: true,
    list: [
      ['The Bakery, 2:40', 'Four hundred rolls, one radio, and a baker who has not seen a late film since 1998.'],
      ['The Signal Box, 3:15', 'One train comes through at night. The signalwoman knows the driver by his lamps.'],
      ['The Hospital Laundry, 1:30', 'Sheets go round. Three colleagues fold them without a word and in perfect time.'],
      ['The Planetarium, After Closing', 'The technician runs tomorrow’s sky once through, a little faster, to check.'],
      ['The Flower Auction, 4:05', 'Roses arrive in the dark from three continents. We follow a bucket of the plain white ones.'],
      ['The Night Bus, End of the Line', 'Eleven minutes’ rest at a turning circle, with the engine off and the doors open.'],
      ['The Observatory, Cloud', 'There is nothing to see. The astronomer makes toast and tells us what is behind it.'],
      ['The Hotel Desk, 3:50', 'Room 214 can’t sleep. The porter has a deck of cards and a theory about pillows.'],
      ['The Lock-Keeper, High Water', 'A barge comes up out of the dark, rises four metres and says good night.'],
      ['The Lighthouse That Runs Itself', 'Nobody has to be there. Twice a year, somebody goes all the same.'],
    ],
  },
}
