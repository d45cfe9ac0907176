import {describe, expect, test} from 'vitest'
import {
  formatDescription,
  formatDuration,
  formatFileSize,
  formatListenerCount,
  formatReleaseDate,
  formatTimeForPlayer,
  generateAndroidSubtitle,
  getDurationDisplay,
  getEpisodeMetadata,
  getPlayerTrackTimes,
  getRemainingDurationDisplayForAccessibility,
  getSearchCardDescription,
  getSeasonEpisodeNumberDisplay,
} from './displayTexts'

const HOUR = 3600

test.each([
  [0, null, null],
  [30, '1m', '1 minute '],
  [45 * 60, '45m', '45 minutes '],
  [HOUR, '1h0m', '1 hour 0 minute '],
  [2 * HOUR + 60, '2h1m', '2 hours 1 minute '],
])('%i seconds are formatted as %s and %s', (seconds, short, long) => {
  expect([getDurationDisplay(seconds), getDurationDisplay(seconds, true)]).toEqual([short, long])
})

test.each([
  [-3, 60, '0:00', '1:00'],
  [65.9, 3725.2, '1:05', '61:01'],
  [90, 60, '1:00', '0:00'],
])('%d s into %d s the player shows %s and %s', (position, duration, timeElapsed, timeRemaining) => {
  expect(getPlayerTrackTimes({position, duration})).toEqual({timeElapsed, timeRemaining})
})

describe("texts depend on the user's tier", () => {
  const dates = {publishDate: '2024-01-05T12:00:00.000Z', publishDatePlus: '2024-01-03T12:00:00.000Z', releaseDate: '2024-01-07T12:00:00.000Z'}
  test.each([
    ['the release date for free users', formatReleaseDate(dates, false), 'Jan 5, 2024'],
    ['the release date for plus users', formatReleaseDate(dates, true), 'Jan 3, 2024'],
    ['the release date without a publish date', formatReleaseDate({releaseDate: dates.releaseDate}, true), 'Jan 7, 2024'],
    ['an invalid date', formatReleaseDate({releaseDate: 'soon'}), null],
    ['the duration with ads', formatDuration(100, 90, false), 100],
    ['the duration without ads', formatDuration(100, 90, true), 90],
    ['the duration of a plus-only episode', formatDuration(0, 90, false), 90],
    ['the plus description as a fallback', formatDescription('', 'plus', false), 'plus'],
    ['the plus description', formatDescription('free', 'plus', true), 'plus'],
  ])('%s', (_title, text, expected) => {
    expect(text).toBe(expected)
  })
})

const episode = {episodeNumber: 5, episodeType: 'full', season: {id: '7-2', seasonNumber: 2}, publishDate: '2024-01-05T12:00:00.000Z'} as const

test.each([
  [{}, 'Season 2: Episode 5'],
  [{bulletSeparator: true}, 'Season 2• Episode 5'],
  [{shortLabels: true}, 'S2:E5'],
  [{shortLabels: true, bulletSeparator: true}, 'S2•E5'],
  [{episode: {episodeNumber: 0, season: {id: '7-0', seasonNumber: 0}}}, 'Episode 0'],
  [{episode: {season: episode.season}}, ''],
])('the label with %j reads "%s"', (options, label) => {
  expect(getSeasonEpisodeNumberDisplay({episode, ...options})).toBe(label)
})

test.each([
  ['its number in a serialized show', {episode, isSerialized: true}, 'Season 2: Episode 5'],
  ['its date in any other show', {episode}, 'Jan 5, 2024'],
  ['its date if it is a trailer', {episode: {...episode, episodeType: 'trailer' as const}, isSerialized: true}, 'Jan 5, 2024'],
  ['its date inside a curated mix', {episode, isSerialized: true, isCuratedMix: true}, 'Jan 5, 2024'],
])('an episode shows %s', (_title, options, text) => {
  expect(getEpisodeMetadata(options)).toBe(text)
})

test.each([
  [{isSerialized: true, hasSeasons: true, seasonNumber: 2, episodeNumber: 5, seriesTitle: 'Tides'}, 'S2•E5 | Tides'],
  [{isSerialized: true, episodeNumber: 0, seriesTitle: 'Tides'}, 'Ep. 0 | Tides'],
  [{isSerialized: true, hasSeasons: true, episodeType: 'bonus', releaseDate: episode.publishDate, seriesTitle: 'Tides'}, 'Jan 5, 2024 | Tides'],
  [{}, ''],
])('the Android subtitle of %j', (options, subtitle) => {
  expect(generateAndroidSubtitle(options)).toBe(subtitle)
})

test.each([
  ['62:05', formatTimeForPlayer(HOUR + 125)],
  ['12 minutes', getRemainingDurationDisplayForAccessibility({percentageCompleted: 50, duration: 2 * (12 * 60 + 40)})],
  ['Tides: Season 2', getSearchCardDescription({item: {objectType: 'season', seriesTitle: 'Tides', seasonNumber: 2}})],
  ['Trending', formatListenerCount(999)],
  ['1K Listeners', formatListenerCount(1999)],
  ['3M Listeners', formatListenerCount(3_999_999)],
  ['0 MB', formatFileSize(900 * 1024)],
  ['1024 MB', formatFileSize(1024 ** 3)],
  ['2 gigabytes', formatFileSize(1.5 * 1024 ** 3, true)],
])('formats "%s"', (expected, text) => {
  expect(text).toBe(expected)
})
