/*
 * Holds the presenters as plain data, keyed by a readable id. `seriesOf` in `records.ts` copies
 * the host ids of a show into `hostIDs` without looking them up, so a misspelled id there raises
 * no error while the records are built. The texts are written in several languages and contain
 * accents and typographic apostrophes, so the file has to stay in a Unicode encoding and nothing
 * should assume that a biography is English.
 */
import type {HostSource} from './sources.ts'

/**
 * The ids are lower-case ASCII with hyphens even where the name is not: Inés Carrasco is
 * 'ines-carrasco'. They are written by hand and not derived from `name`, so correcting a name
 * leaves its id alone, while renaming an id means changing whatever refers to it. `look` may be
 * left out, as for Idris Vale, but `socialLinks` is present in all entries and is an empty list
 * when there are none. Inside `look`, the traits come first and a single name such as 'harbour'
 * second; headphones, glasses and beard are left out when they don't apply, never set to false.
 */
export const hosts: Record<string, HostSource> = {
  'maren-holt': {
    name: 'Maren Holt',
    bio: 'Maren Holt writes for the stage and for the dark. She grew up two streets from a ferry terminal and still sleeps best with an engine running.',
    look: [{skin: 'fair', hair: 'auburn', style: 'bob', headphones: true}, 'harbour'],
    socialLinks: [
      {platform: 'instagram', url: 'https://www.instagram.com/'},
      {platform: 'facebook', url: 'https://www.facebook.com/'},
      {platform: 'twitter', url: 'https://twitter.com/'},
    ],
  },
  'idris-vale': {name: 'Idris Vale', bio: 'Idris Vale makes the sound of things that aren’t there. The ferry is mostly a bathtub.', socialLinks: []},
  'anneke-brandt': {
    name: 'Anneke Brandt',
    bio: 'Anneke Brandt reported on ports, pensions and potatoes for fifteen years. She reads the small print aloud at parties.',
    look: [{skin: 'fair', hair: 'blond', style: 'bun', glasses: true}, 'ledger'],
    socialLinks: [{platform: 'twitter', url: 'https://twitter.com/'}],
  },
  'tobias-quill': {
    name: 'Tobias Quill',
    bio: 'Tobias Quill once explained inflation with a loaf of bread on live radio. He takes trains for pleasure.',
    look: [{skin: 'warm', hair: 'brown', style: 'short', beard: true}, 'frost'],
    socialLinks: [],
  },
  'pia-lindqvist': {
    name: 'Pia Lindqvist',
    bio: 'Pia Lindqvist sings, whispers and does all the animals. Her daughter is head of quality.',
    look: [{skin: 'fair', hair: 'blond', style: 'long', headphones: true}, 'meadow'],
    socialLinks: [{platform: 'instagram', url: 'https://www.instagram.com/'}],
  },
  'wen-adeyemi': {
    name: 'Wen Adeyemi',
    bio: 'Wen Adeyemi is a historian of things that were carried by hand.',
    look: [{skin: 'dark', hair: 'black', style: 'curls'}, 'lantern'],
    socialLinks: [],
  },
  'josephine-marr': {
    name: 'Josephine Marr',
    bio: 'Josephine Marr has not slept properly since 2011 and has made a living out of it.',
    look: [{skin: 'fair', hair: 'grey', style: 'bob', glasses: true}, 'night'],
    socialLinks: [],
  },
  'luca-ferrante': {
    name: 'Luca Ferrante',
    bio: 'Luca Ferrante plays the trumpet badly and asks questions well. The window is always open.',
    look: [{skin: 'warm', hair: 'black', style: 'short', beard: true, headphones: true}, 'peach'],
    socialLinks: [{platform: 'instagram', url: 'https://www.instagram.com/'}],
  },
  'ruth-okafor': {
    name: 'Ruth Okafor',
    bio: 'Ruth Okafor investigates cold cases and warm ones. She keeps her notebooks in a fridge that does not work.',
    look: [{skin: 'brown', hair: 'black', style: 'bun'}, 'clay'],
    socialLinks: [{platform: 'twitter', url: 'https://twitter.com/'}],
  },
  'samir-haddad': {
    name: 'Samir Haddad',
    bio: 'Samir Haddad trained as a physiotherapist and stayed curious about how everything else bends.',
    look: [{skin: 'tan', hair: 'black', style: 'short', glasses: true, headphones: true}, 'citrus'],
    socialLinks: [],
  },
  'ffion-rhys': {
    name: 'Ffion Rhys',
    bio: 'Ffion Rhys is a comedian with a degree in engineering, or the other way round.',
    look: [{skin: 'fair', hair: 'auburn', style: 'long'}, 'lagoon'],
    socialLinks: [],
  },
  'odile-fontaine': {
    name: 'Odile Fontaine',
    bio: 'Odile Fontaine owns nine thousand records and one chair.',
    look: [{skin: 'tan', hair: 'black', style: 'bob', headphones: true}, 'plum'],
    socialLinks: [{platform: 'instagram', url: 'https://www.instagram.com/'}],
  },
  'theo-lindgren': {
    name: 'Theo Lindgren',
    bio: 'Theo Lindgren writes puzzles for newspapers and apologies to his readers.',
    look: [{skin: 'fair', hair: 'grey', style: 'bald', beard: true, glasses: true}, 'lagoon'],
    socialLinks: [],
  },
  'callum-reid': {
    name: 'Callum Reid',
    bio: 'Callum Reid has worn through eleven pairs of boots. He can tell you where.',
    look: [{skin: 'fair', hair: 'auburn', style: 'short', beard: true}, 'moss'],
    socialLinks: [],
  },
  'isla-macrae': {
    name: 'Isla MacRae',
    bio: 'Isla MacRae is a marine biologist. At night she reads ghost stories to the tide.',
    look: [{skin: 'fair', hair: 'brown', style: 'curls'}, 'harbour'],
    socialLinks: [],
  },
  'ines-carrasco': {
    name: 'Inés Carrasco',
    bio: 'Inés Carrasco graba ciudades cuando nadie las mira.',
    look: [{skin: 'warm', hair: 'brown', style: 'long', glasses: true}, 'night'],
    socialLinks: [],
  },
  'lene-vogt': {
    name: 'Lene Vogt',
    bio: 'Lene Vogt ist Geologin und hat immer etwas in der Jackentasche.',
    look: [{skin: 'fair', hair: 'blond', style: 'bob'}, 'frost'],
    socialLinks: [],
  },
  'duarte-pires': {
    name: 'Duarte Pires',
    bio: 'Duarte Pires aprendeu a nadar antes de andar de bicicleta.',
    look: [{skin: 'tan', hair: 'brown', style: 'curls'}, 'lagoon'],
    socialLinks: [],
  },
  'haru-nakano': {
    name: 'Haru Nakano',
    bio: 'Haru Nakano walks first and talks later.',
    look: [{skin: 'warm', hair: 'black', style: 'short', glasses: true}, 'moss'],
    socialLinks: [],
  },
  'seo-yun-baek': {
    name: 'Seo-yun Baek',
    bio: 'Seo-yun Baek writes for radio, puppets and one very loyal newspaper.',
    look: [{skin: 'fair', hair: 'black', style: 'long'}, 'plum'],
    socialLinks: [],
  },
  'meera-joshi': {
    name: 'Meera Joshi',
    bio: 'Meera Joshi has hosted weddings, quizzes and one by-election.',
    look: [{skin: 'brown', hair: 'black', style: 'long', headphones: true}, 'citrus'],
    socialLinks: [],
  },
}
