/*
 * Generates a daily show from three lists of phrases instead of spelling out each episode. The
 * names are cut from one long string at the commas and trimmed, which also removes the line breaks
 * and indentation. A name therefore can't contain a comma, and a comma after the last one would
 * add an episode with an empty title. The position of a name then selects an opening and a guest
 * for its description. Nothing is random, so the same lists give the same texts on every run.
 */
import type {EpisodeSource, ShowSource} from '../sources.ts'

// One ordinary thing a day. A description is an opening and a guest; the two lists turn at different speeds, so no two days are alike.
const things = `
  The Paperclip, The Doorbell, Small Talk, The Button, The Spoon, Whistling, The Zip, The Corner Shop, The Umbrella, Yawning,
  The Postcode, The Roundabout, The Pencil, The Lift Mirror, Toast, The Bookmark, The Echo, The Teabag, The Shopping List, Nodding,
  The Coat Hook, The Semicolon, The Wheelbarrow, The Birthday Candle, The Puddle, The Bus Stop, Left-Handedness, The Safety Pin, The Picnic, The Sock,
  The Envelope, The Handshake, The Escalator, Marmalade, The Garden Gate, The Nickname, The Lamp Post, The Sneeze, The Wristwatch, The Recipe Card,
  The Doormat, The Applause, The Bench, The Magnet, The Lullaby, The Cardboard Box, The Weather Vane, The Hiccup, The Ladder, The Signature,
  The Sandwich, The Barcode, The Hedge, The Queue, The Pocket, The Full Stop, The Kite, The Thermos, The Freckle, The Crossword,
  The Keyhole, The Snooze Button, The Scarecrow, The Ticket Stub, The Blush, The Clothes Peg, The Pavement, The Penalty Kick, The Fountain, The Wink,
  The Hot-Water Bottle, The Suitcase, The Traffic Cone, The Campfire, The Fringe, The Yo-Yo, The Ampersand, The Bathtub, The Compost Heap, The Encore,
  The Drawing Pin, The Dimple, The Lighthouse Keeper, The Bicycle Bell, The Leftovers, The Waiting Room, The Wishbone, The Stapler, The Shadow, The Allotment Shed,
  The Postcard, The Fire Drill, The Plaster, The Sundial, The Pillow, The Tin Opener, The Goodbye, The Cloakroom, The Tape Measure, The Daydream,
  The Matchbox, The Front Row, The Conker, The Teaspoon, The Second Helping, The Zebra Crossing, The Beard, The Wallpaper, The Paper Plane, The Attic,
  The Tambourine, The School Bell, The Duvet, The Hammock, The Phone Box, The Secret Ingredient, The Map Fold, The Gargoyle, The Lunch Break, The Lost Glove,
  The Spirit Level, The Raincoat, The Window Seat, The Eyebrow, The Vending Machine, The Sunday Paper, The Knot, The Welcome Speech, The Spare Key, The Toothbrush,
  The Bandstand, The Crumb, The Shoelace, The Cuckoo Clock, The Stepping Stone, The Understatement, The Cough, The Ice Cube, The Pedestrian, The Library Card,
  The Trombone, The Handkerchief, The Car Park, The Whisk, The Slow Clap, The Deckchair, The Jigsaw, The Draught, The Mug, The Alphabet,
  The Weighing Scale, The Snow Globe, The Footnote, The Lawn, The Scarf, The Dice, The Passport Photo, The Corkscrew, The Standing Ovation, The Moth,
  The Christmas Jumper, The Sticky Note, The Hinge, The Diving Board, The Nap, The Wheel of Cheese, The Revolving Door, The Colour Beige, The Penny, The Kettle,
  The Hopscotch Court, The Rumour, The Pier, The Rubber Duck, The Night Light, The Tie, The Pothole, The Recorder, The Garden Gnome, The Long Weekend,
  The Tablecloth, The Elastic Band, The Roll Call, The Pepper Mill, The Balcony, The Shrug, The Bird Table, The Spell Checker, The Camping Stove, The Stripe,
  The Tongue Twister, The Locker, The Mirror Ball, The Foghorn, The Cup of Sugar, The Hat Stand, The Sandcastle, The Bus Driver’s Wave, The Tin Whistle, The Coaster,
  The Jam Jar, The Countdown, The Patchwork Quilt, The Turnstile, The Early Bird, The Carrier Bag, The Scar, The Swing, The Stage Whisper, The Carousel,
  The Milk Bottle, The Bow Tie, The Staircase, The Pinky Promise, The Compass, The Sofa Bed, The Hem, The Town Crier, The Pancake, The Lift Button,
  The Blank Page, The Treehouse, The Lemon Squeezer, The Shortcut, The Dressing Gown, The Coin Toss, The Ribbon, The Viewpoint, The Last Biscuit, The Doodle,
  The Stopwatch, The Fish Finger, The Crossroads, The Hand-Me-Down, The Fridge Magnet, The Rocking Chair, The Password, The Marching Band, The Cartwheel, The Lid,
  The Piggy Bank, The Weathered Sign, The Tent Peg, The Hum, The Noticeboard, The Fourth of Anything, The Bread Bin, The Curtain Call, The Calendar, The First Cup`
  .split(',')
  .map(thing => thing.trim())

/**
 * There are 23 openings and 19 guests. The counts share no divisor, so a pair returns only after
 * 23 × 19 = 437 episodes, which is more than there are things. Keep that in mind when changing
 * either list: with 19 openings as well, the pairs would repeat after 19 episodes. A changed count
 * also changes the remainders, so existing episodes get other texts. With a 24th opening, position
 * 23 would take the new line instead of the first.
 */
const openings = [
  'Somebody had to think of it first, and somebody else got the credit.',
  'You’ve met one already today. We ask what it was doing there.',
  'It has been banned twice, taxed once and improved never.',
  'Everybody does it differently and everybody is sure that theirs is right.',
  'There is a standard for it, forty pages long, and page nine is very moving.',
  'It was meant for something else entirely.',
  'A small town claims to be its home. So does the small town next door.',
  'Take it away for a week and see who notices.',
  'It’s older than you think, and younger than it looks.',
  'We follow one from the morning to the evening.',
  'Nobody can say who decided this, so we went to find them.',
  'There is a right word for each of its parts, and they’re all good.',
  'It was nearly a different colour, and that would have changed the century.',
  'It works better if you don’t think about it. Sorry in advance.',
  'A court once spent three days on the question of what it is.',
  'The first one is in a museum. The best one is in a drawer.',
  'There are people who collect this, and they have a newsletter.',
  'It got a little worse every year until somebody wrote a letter.',
  'Your grandmother had a rule about it. She turns out to be right.',
  'It only took off when it became slightly less useful.',
  'One country does without it and is doing fine.',
  'We were told that there was no story here. There are three.',
  'It sounds the same in every language we tried.',
]

/**
 * Each entry has to stand as a sentence of its own, because it follows the opening after a space,
 * and it can't name the thing, because it is used for many of them. The first guest returns at
 * positions 19, 38 and 57, where the openings are those at 19, 15 and 11: each time round, a guest
 * meets an opening four places earlier.
 */
const guests = [
  'With a museum keeper who owns nine hundred.',
  'With a retired engineer and her strong views.',
  'Our guest has measured it, so that you don’t have to.',
  'With a word historian and a very old dictionary.',
  'A carpenter, a judge and a nine-year-old explain.',
  'With the last person who still makes one by hand.',
  'Includes one experiment that you can do at your desk.',
  'With a psychologist who can’t stop doing it.',
  'We ring a factory, and the factory rings back.',
  'With letters from eleven listeners and one complaint.',
  'Contains a song, and we apologise for the song.',
  'With a designer who would change only one thing.',
  'We ask five strangers at a station. The fourth one knows.',
  'With an archivist who found the original receipt.',
  'A physicist draws it on a napkin, and we describe the napkin.',
  'With a champion. Yes, there are championships.',
  'Recorded on the spot, in light rain.',
  'With a teacher who has banned it and misses it.',
  'Ends with an argument about breakfast.',
]

/**
 * `day` is the position in `things`, counted from 0, and not a calendar day. The Puddle is at 24:
 * 24 % 23 = 1 selects “You’ve met one already today”, and 24 % 19 = 5 selects the last person who
 * makes one by hand. The remainder keeps both indices in range however many things are added. An
 * empty list would break this, since a remainder of zero is NaN and the text would then read
 * “undefined”. The tuple has no third element, so the defaults of the run apply.
 */
const episode = (thing: string, day: number): EpisodeSource => [thing, `${openings[day % openings.length]} ${guests[day % guests.length]}`]

/**
 * `map` passes the name and its index, just as `episode` takes them. As lists run from oldest to
 * newest, The Paperclip is the oldest episode and The First Cup the newest. A name added at the
 * end leaves the other descriptions alone; one inserted earlier moves everything after it to
 * another opening and guest. The specials are a separate run because they have their own interval,
 * don't skip weekends and are for subscribers only: from last to first, they are 20, 80 and 140
 * days old.
 */
export const everyWeekday: ShowSource = {
  id: '1009',
  title: 'Every Weekday',
  description: `One ordinary thing a day, taken apart and put back together before your coffee is cold. Monday to Friday, ten minutes, no homework.

Samir Haddad and Ffion Rhys have done the paperclip, the puddle and the last biscuit. They are taking requests.`,
  genres: ['science', 'history', 'comedy'],
  hosts: ['samir-haddad', 'ffion-rhys'],
  art: {scene: 'fiveDays', colours: ['citrus', 'peach', 'lagoon', 'frost', 'plum'], face: 'grotesque'},
  keywords: ['daily', 'curiosity'],
  frequency: 'daily',
  popularity: 1090,
  minutes: [9, 12],
  exclusiveBonusEpisodes: true,
  episodes: {newest: 0, every: 1, weekdays: true, list: things.map(episode)},
  extras: {
    newest: 20,
    every: 60,
    plusOnly: true,
    list: [
      ['Saturday Special: The Alarm Clock', 'It’s the weekend, and it rang anyway. An hour on the most hated thing in the house.', {type: 'bonus'}],
      ['Saturday Special: The Question Box', 'Your ninety-four questions, drawn from a hat, and the history of the hat.', {type: 'bonus'}],
      ['Saturday Special: Things We Got Wrong', 'Samir was wrong about moths. Ffion was wrong about Samir. A corrections show.', {type: 'bonus'}],
    ],
  },
}
