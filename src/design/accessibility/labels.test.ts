import {expect, test} from 'vitest'
import {
  generateEpisodeAccessibilityLabel,
  generatePlayPauseButtonAccessibilitylabel,
  generatePromoRowAccessibilityLabel,
  generateSeasonListAccessibilityLabel,
  generateSeriesAccessibilityLabel,
} from './labels'

const show = {id: '1', title: 'The Keepers', episodeCountFull: 8, exclusive: true}

test.each([
  ['a show with seasons tells their number', generateSeriesAccessibilityLabel({series: {...show, seasonCount: 2}}), 'The Keepers, 2 seasons'],
  ['a show without them tells its episodes', generateSeriesAccessibilityLabel({series: show}), 'The Keepers, 8 episodes'],
  [
    'titles are told as they are shown',
    generateEpisodeAccessibilityLabel({episode: {id: '1', title: 'Bread &amp; Roses', series: {id: '2', title: 'It&#8217;s Us'}}}),
    'Bread & Roses, It’s Us',
  ],
  ['those of seasons too', generateSeasonListAccessibilityLabel({items: [{id: '1', seasonNumber: 1, title: 'Salt &amp; Rope'}]}), 'Season 1 Salt & Rope, '],
  [
    'who has not paid hears what is exclusive',
    generatePromoRowAccessibilityLabel({series: show, episodeCountDisplay: '8 Episodes'}),
    'Exclusive Show, 8 Episodes',
  ],
  [
    'who has paid hears the counts alone',
    generatePromoRowAccessibilityLabel({series: show, episodeCountDisplay: '8 Episodes', isEntitled: true}),
    '8 Episodes',
  ],
  ['an exclusive episode is not called playing', generatePlayPauseButtonAccessibilitylabel({exclusive: true, isPlaying: true}), 'Play with Brimola Plus'],
  [
    'a finished episode is replayed',
    generatePlayPauseButtonAccessibilitylabel({isEpisodeCompleted: true, isPlaying: true, durationDisplayAccessibility: '5 minutes '}),
    'Replay remaining 5 minutes ',
  ],
])('%s', (_promise, spoken, expected) => expect(spoken).toBe(expected))
