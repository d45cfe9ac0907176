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
  ['a show with seasons has their number', generateSeriesAccessibilityLabel({series: {...show, seasonCount: 2}}), 'The Keepers, 2 seasons'],
  ['a show without seasons has its number of episodes', generateSeriesAccessibilityLabel({series: show}), 'The Keepers, 8 episodes'],
  [
    'HTML entities in titles are decoded',
    generateEpisodeAccessibilityLabel({episode: {id: '1', title: 'Bread &amp; Roses', series: {id: '2', title: 'It&#8217;s Us'}}}),
    'Bread & Roses, It’s Us',
  ],
  [
    'HTML entities in season titles are decoded',
    generateSeasonListAccessibilityLabel({items: [{id: '1', seasonNumber: 1, title: 'Salt &amp; Rope'}]}),
    'Season 1 Salt & Rope, ',
  ],
  [
    'without a subscription, the label says what is exclusive',
    generatePromoRowAccessibilityLabel({series: show, episodeCountDisplay: '8 Episodes'}),
    'Exclusive Show, 8 Episodes',
  ],
  [
    'with a subscription, the label has only the counts',
    generatePromoRowAccessibilityLabel({series: show, episodeCountDisplay: '8 Episodes', isEntitled: true}),
    '8 Episodes',
  ],
  [
    'an exclusive episode offers the subscription, even while playing',
    generatePlayPauseButtonAccessibilitylabel({exclusive: true, isPlaying: true}),
    'Play with Brimola Plus',
  ],
  [
    'a finished episode can be replayed',
    generatePlayPauseButtonAccessibilitylabel({isEpisodeCompleted: true, isPlaying: true, durationDisplayAccessibility: '5 minutes '}),
    'Replay remaining 5 minutes ',
  ],
])('%s', (_title, label, expected) => expect(label).toBe(expected))
