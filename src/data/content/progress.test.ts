import {expect, test} from 'vitest'
import {choosePlace, getLatestBookmark, isEpisodeComplete, type WaitingPlace} from './progress'

const played = (percentageCompleted: number) => ({listeningHistory: {items: [{percentageCompleted}, {percentageCompleted: 1}]}})

test.each([
  ['95 % is complete', {percentageCompleted: 95}, true],
  ['94.9 % is not', {percentageCompleted: 94.9, episode: played(100)}, false],
  ['0 % overrides the stored progress', {percentageCompleted: 0, episode: played(100)}, false],
  ['an invalid percentage falls back to the stored progress', {percentageCompleted: -1, episode: played(96)}, true],
  ['an episode that was never played is not complete', {episode: {}}, false],
])('%s', (_title, progress, complete) => {
  expect(isEpisodeComplete(progress)).toBe(complete)
})

const [early, late] = ['2024-01-05T08:00:00.000Z', '2024-01-05T08:00:00.001Z']
test.each([
  [early, late, late],
  [late, early, late],
  [undefined, early, early],
  [early, null, early],
  [undefined, null, null],
])('of %s and %s, the later date is %s', (first, second, latest) => {
  expect(getLatestBookmark(first, second)).toBe(latest)
})

const at = (time: string) => `2024-01-01T${time}:00.000Z`
const place = (percentageCompleted: number, time?: string) => ({percentageCompleted, updatedAt: time && at(time)})
const waiting = (percentageCompleted: number, time?: string, former?: WaitingPlace['former']): WaitingPlace => {
  return {...place(percentageCompleted, time), historyEpisodeID: null, former}
}
const sent = (percentageCompleted: number, time: string) => [{percentageCompleted, sentAt: Date.parse(at(time))}]

test.each<[string, Parameters<typeof choosePlace>[0], number | undefined]>([
  ['at the start of a new episode', {}, undefined],
  ['at the position on this device, if the server does not have it yet', {here: place(60, '12:00'), record: place(40, '11:00')}, 60],
  ['at the newer position of another device', {here: place(60, '12:00'), server: place(80, '13:00')}, 80],
  ['at the unsent position from offline playback', {waiting: waiting(60, '12:00'), record: place(40, '11:00')}, 60],
  ['at the position of another device, if it is newer than the unsent one', {waiting: waiting(60, '12:00'), server: place(80, '13:00')}, 80],
  [
    'where the user last seeked to, even if an older position of this device reached the server later',
    {waiting: waiting(20, '12:00', sent(57, '12:00')), server: place(57, '12:00')},
    20,
  ],
  [
    'where another device paused later, even if this device has sent the same percentage before',
    {waiting: waiting(20, '12:00', sent(57, '12:00')), server: place(57, '13:00')},
    57,
  ],
  ["at the server's position rather than one without a date", {record: place(95), server: place(30, '09:00')}, 30],
  ['at the start after the episode was marked as unplayed', {here: place(0, '12:00'), record: place(96, '11:00')}, 0],
])('playback resumes %s', (_title, places, expected) => expect(choosePlace(places)?.percentageCompleted).toBe(expected))
