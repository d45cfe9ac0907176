import type {ShowSource} from '../sources.ts'

export const openWindow: ShowSource = {
  id: '1006',
  title: 'Open Window',
  description: `One guest, one room, and the window stays open. Street noise is part of the conversation.

Luca Ferrante visits musicians, cooks, builders and one retired goalkeeper where they live, and asks what they hear in the morning.`,
  genres: ['entertainment-culture', 'comedy'],
  hosts: ['luca-ferrante'],
  art: {scene: 'openWindow', colours: ['peach', 'citrus', 'frost'], face: 'serif'},
  keywords: ['interview', 'music', 'Dolby Atmos'],
  frequency: 'weekly',
  popularity: 830,
  minutes: [38, 62],
  animated: true,
  exclusiveEarlyAccessEpisodes: true,
  episodes: {
    newest: 3,
    every: 9,
    list: [
      [
        'A Drummer on the Fourth Floor',
        'The neighbours are very understanding. The neighbours are also all on the record, and they don’t hold back.',
        {explicit: true, seconds: 3725},
      ],
      ['The Cook Who Lost Her Sense of Smell', 'She still seasons by ear. Bring a pan, and listen for when the onions change key.', {id: '002:1'}],
      ['A Street, Recorded from the Middle', 'Put on headphones and stand at the crossing: trams left, market right, a wedding overhead.', {atmos: true}],
      ['The Tightrope Walker’s Kitchen', 'She practises above the sink. You will want to see this one.', {video: 'file', seconds: 120}],
      ['Forty Clocks and a Parrot', 'A watchmaker opens his shutters on the hour. The parrot is eleven seconds fast.', {video: 'stream', seconds: 120}],
      ['What We Cut', 'An hour with the microphone still on: the phone call, the argument about soup, the good bit.', {plusOnly: true}],
      ['The Goalkeeper Listens', 'He spent twenty years with ninety thousand people behind him. Now it is two pigeons and a bin lorry.', {earlyAccess: 7}],
      [
        'Bread &amp; Roses',
        'A florist and a baker have shared one shop and one window for thirty years, and they have never agreed on the radio.',
        {noPicture: true},
      ],
      ['Doorbells', 'Luca rings every bell in the building he grew up in. Three people remember the ball.', {type: 'bonus'}],
    ],
  },
}
