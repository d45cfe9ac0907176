import {afterEach, expect, test} from 'vitest'
import {configureImageService} from '#/data/content/artwork'
import type {Episode, Season} from '#/data/content/records'
import {devices} from '#/platform/devices/devices'
import {
  generateEpisodeItem,
  generateSeasonItems,
  generateSeriesItem,
  getSizedImageUrl,
  isAuthorizedRowItem,
  parseShowsCollection,
  type Viewer,
  withProgress,
} from './items'

const justNow = {percentageCompleted: 50, updatedAt: '2024-02-02'}
const episodeList = {episodes: {here: {id: 'here', listeningHistory: {items: [justNow]}}}, completedEpisodes: {}, extrasEpisodes: {}}
const listeningHistory = {continueListeningEpisodes: [], hasSetContinueListening: false, curatedMixStorage: {}}
const viewer: Viewer = {episodeList, listeningHistory, isEntitled: false, imageSize: 200, playing: {id: 'now', minutesRemaining: 7}}
const plus: Viewer = {...viewer, isEntitled: true}

configureImageService({account: 'brimola'})
afterEach(() => devices?.phone.set({os: 'android'}))

const playedTo = (percentageCompleted: number) => ({listeningHistory: {items: [{percentageCompleted}]}})
const fifth: Episode = {
  id: 'e',
  duration: 3600,
  durationPlus: 1800,
  episodeNumber: 5,
  episodeType: 'full',
  publishDate: '2024-01-05T12:00:00Z',
  season: {id: 's', seasonNumber: 2},
  series: {id: '1', order: 'serialized'},
}
const daily = {series: {id: '1', order: 'non_serialized'}} as const

test.each([
  ['a numbered episode that was started', fifth, playedTo(50), 'Season 2 • Episode 5 • 30 min Remaining'],
  ['one that was not started', fifth, {}, 'Season 2 • Episode 5 • 60 min '],
  ['one that was finished', fifth, playedTo(100), 'Season 2 • Episode 5 • Played'],
  ['one with newer progress than the list', fifth, {id: 'here', ...playedTo(10)}, 'Season 2 • Episode 5 • 30 min Remaining'],
  ['the current episode, with the player’s remaining minutes', fifth, {id: 'now'}, 'Season 2 • Episode 5 • 7 min Remaining'],
  ['a finished episode that is played again', fifth, {id: 'now', ...playedTo(100)}, 'Season 2 • Episode 5 • 7 min Remaining'],
  ['an episode of a daily show', fifth, {...daily, season: null}, 'Jan 5, 2024 • 60 min '],
  ['a bonus', fifth, {episodeType: 'bonus'}, 'Bonus • Jan 5, 2024 • 60 min '],
  ['without a number', fifth, {episodeNumber: null}, 'Season 2 • 60 min '],
  ['without a date or a length', fifth, {...daily, season: null, publishDate: null, duration: null}, ' '],
] as const)('the second line of %s', (_title, episode, change, line) => {
  expect(generateEpisodeItem(viewer, {...episode, ...change} as Episode).detailText).toBe(line)
})

test('CarPlay shows no text for a finished episode, and plus users see the duration of the plus version', () => {
  devices?.phone.set({os: 'ios'})
  expect(withProgress(generateEpisodeItem(viewer, fifth), 100)).toMatchObject({detailText: 'Season 2 • Episode 5 ', percentComplete: 1})
  expect(generateEpisodeItem(plus, fifth).detailText).toBe('Season 2 • Episode 5 • 30 min ')
})

test.each([
  ['one of each', {seasonCount: 1, episodeCountFull: 1}, '1 Season • 1 Episode', 'seriesWithSeasons'],
  ['several', {seasonCount: 3, episodeCountFull: 79}, '3 Seasons • 79 Episodes', 'seriesWithSeasons'],
  ['no seasons', {seasonCount: 0, episodeCountFull: 12}, '12 Episodes', 'series'],
  ['nothing known', {}, '0 Episodes', 'series'],
] as const)('a show with %s', (_title, counts, detailText, type) => {
  expect(generateSeriesItem(viewer, {id: '1', title: 'Bread &amp; Roses', ...counts})).toMatchObject({text: 'Bread & Roses', detailText, type})
  if (!('episodeCountFull' in counts)) expect(parseShowsCollection(viewer, {id: '1'}).detailText).toBe('')
})

const media = [{url: {url: 'https://a/1.mp3'}}]
const seasons: Season[] = [
  {id: '3', seasonNumber: 3, episodeCount: 1, episodes: {items: [{id: 'a', episodeType: 'full', mediaPlus: media}]}},
  {id: '2', seasonNumber: 2, title: 'Season 2', episodeCountFull: 8, episodes: {items: [{id: 'b', episodeType: 'full', media}]}},
  {id: '1', seasonNumber: 1, title: 'Trial', episodes: {items: [{id: 'c', episodeType: 'trailer', media}]}},
]
test('free users only see seasons with episodes that they can play', () => {
  const listed = (of: Viewer) => generateSeasonItems(of, seasons, {imageUrl: 'https://a/show.jpg'}).map(({text, detailText}) => [text, detailText])
  expect(listed(viewer)).toEqual([['Season 2', '8 Episodes']])
  expect(listed(plus)).toEqual([
    ['Season 3: ', '1 Episodes'],
    ['Season 2', '8 Episodes'],
    ['Season 1: Trial', ''],
  ])
})

const forPlus: Episode = {id: 'a', episodeType: 'full', mediaPlus: media}
test.each<[string, string, Parameters<typeof isAuthorizedRowItem>[1], boolean]>([
  ['an episode of the plus feed', 'episode', forPlus, false],
  ['an episode of the free feed', 'episode', {...forPlus, media}, true],
  ['a show with only such episodes', 'series', {episodes: {items: [forPlus]}}, false],
  ['a mix, whose episodes decide for themselves', 'curatedMix', {episodes: {items: [forPlus]}}, true],
])('whether free users may open %s', (_title, type, record, isAuthorized) => {
  expect([isAuthorizedRowItem(type, record, false), isAuthorizedRowItem(type, record, true)]).toEqual([isAuthorized, true])
})

test.each([
  ['as wide as the car shows it', {width: 200}, {}, 'https://a/b.jpg'],
  ['wider', {width: 1400}, {}, expect.stringContaining('/brimola/image/fetch/w_200,h_200/https://a/b.jpg')],
  ['wider, in a row whose images are not resized', {width: 1400}, {bypassCloudinary: true}, 'https://a/b.jpg'],
  ['of unknown width, in such a row', {}, {bypassCloudinary: true}, expect.stringContaining('w_200')],
])('the URL of an image %s', (_title, size, sizing, url) => {
  expect(
    getSizedImageUrl(
      viewer,
      [
        {url: 'https://a/small.jpg', width: 50},
        {url: 'https://a/b.jpg', ...size},
      ],
      sizing,
    ),
  ).toEqual(url)
})
