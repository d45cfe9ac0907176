/*
 * Describes an interview show whose episodes differ in nearly every option that an episode can
 * have. The first has long HTML notes in two versions, built from one shared text; the others vary
 * the id, sound, video, access, picture or type. Each entry has a third element for this, which
 * takes precedence over the values of the run and the show.
 */
import type {ShowSource} from '../sources.ts'

/** Very long show notes with all kinds of HTML. */
const showNotes = `<p>Milo Brandt has played the drums on the fourth floor since 1998. He started with brushes, then with <i>rutes</i>, then with a wet towel over the snare. The woman below him is a night nurse. The man above him keeps bees on the roof. <b>They have all agreed to be recorded, and none of them has agreed on anything else.</b></p>
<p>In this episode:</p>
<ul>
<li>why a bass drum goes through a wall and a violin does not</li>
<li>what forty years of carpets in one stairwell sound like</li>
<li>the treaty of 2011: no cymbals after eight, no frying of fish before noon</li>
<li>a solo, in full, with the window open and the number 9 tram on the beat</li>
</ul>
<h3>Chapters</h3>
<ol>
<li>0:00 The doorbell</li>
<li>8:40 “I thought somebody was moving in. For six years.”</li>
<li>31:15 The bees</li>
<li>52:30 Everybody downstairs, please</li>
</ol>
<p>Luca measured the noise with the <a href="https://example.com/sound-level?from=open-window&amp;episode=1">city’s own meter</a>: 61&nbsp;decibels in the kitchen below, which is &lt; 1 vacuum cleaner and &gt; 1 argument. The treaty hangs in the hall; a photograph of it is <a href="brimola:///series/1006">with the show</a>.</p>
<p>Questions, complaints, or a drummer of your own? Write to <a href="mailto:window@example.com">window@example.com</a>.<br>Recorded by Luca Ferrante. Mixed by Josephine Marr. The bees appear by arrangement with themselves.</p>`
/**
 * Puts one paragraph in front of the free notes, so a change to those reaches subscribers too. The
 * text is assembled when the module loads, so `showNotes` has to be declared above.
 */
const plusNotes = `<p>You hear this episode without ads, and nine minutes longer: the solo was cut for everybody else.</p>${showNotes}`

/**
 * The nine episodes are nine days apart, so “Doorbells” is 3 days old and the drummer 3 + 8 × 9 =
 * 75. The drummer's 3725 seconds are 62 minutes and 5 seconds, the length of the longer plus
 * version. The two video episodes set 120 seconds, far below the 38 minutes that `minutes` gives
 * as the shortest. Their `video` values differ, so keep one of each to have both kinds in the
 * seed. “The Goalkeeper Listens” reaches the plus feed seven days before the free one, while “What
 * We Cut” is for subscribers only.
 */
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
        {explicit: true, seconds: 3725, notes: {free: showNotes, plus: plusNotes}},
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
