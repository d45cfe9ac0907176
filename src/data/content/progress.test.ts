import {expect, test} from 'vitest'
import {choosePlace, isEpisodeComplete, type WaitingPlace} from './progress'

const heard = (percentageCompleted: number) => ({listeningHistory: {items: [{percentageCompleted}, {percentageCompleted: 1}]}})

test.each([
  ['95 % count as complete', {percentageCompleted: 95}, true],
  ['94.9 % do not', {percentageCompleted: 94.9, episode: heard(100)}, false],
  ['starting again beats what is stored', {percentageCompleted: 0, episode: heard(100)}, false],
  ['a figure that makes no sense leaves it to what is stored', {percentageCompleted: -1, episode: heard(96)}, true],
  ['an episode that was never heard is not complete', {episode: {}}, false],
])('%s', (_title, progress, complete) => {
  expect(isEpisodeComplete(progress)).toBe(complete)
})

const at = (time: string) => `2024-01-01T${time}:00.000Z`
const place = (percentageCompleted: number, time?: string) => ({percentageCompleted, updatedAt: time && at(time)})
const waiting = (percentageCompleted: number, time?: string, former?: WaitingPlace['former']): WaitingPlace => {
  return {...place(percentageCompleted, time), historyEpisodeID: null, former}
}
const sent = (percentageCompleted: number, time: string) => [{percentageCompleted, sentAt: Date.parse(at(time))}]

test.each<[string, Parameters<typeof choosePlace>[0], number | undefined]>([
  ['at its start when it is new', {}, undefined],
  ['where it was heard here, when the server does not know yet', {here: place(60, '12:00'), record: place(40, '11:00')}, 60],
  ['where another device went on', {here: place(60, '12:00'), server: place(80, '13:00')}, 80],
  ['where it was heard without a network', {waiting: waiting(60, '12:00'), record: place(40, '11:00')}, 60],
  ['where another device went on since', {waiting: waiting(60, '12:00'), server: place(80, '13:00')}, 80],
  ['where a drag led, though the pause before it reached the server later', {waiting: waiting(20, '12:00', sent(57, '12:00')), server: place(57, '12:00')}, 20],
  ['where another device paused at the same figure later', {waiting: waiting(20, '12:00', sent(57, '12:00')), server: place(57, '13:00')}, 57],
  ['where the server says, not where a record without a date says', {record: place(95), server: place(30, '09:00')}, 30],
  ['at the start when it was marked as unplayed', {here: place(0, '12:00'), record: place(96, '11:00')}, 0],
])('an episode is taken up %s', (_title, figures, expected) => expect(choosePlace(figures)?.percentageCompleted).toBe(expected))
