/*
 * Checks how `chooseStart` weighs three records of progress: the episode's own history, a queued
 * update and the last save on this device. Each row gives those inputs and the fields of the
 * result that matter to it, and small builders make the records around one fixed load time.
 */
import {expect, test} from 'vitest'
import type {PlayerEpisode} from '#/data/content/records'
import {chooseStart} from './startPosition'

const loadedAt = '2024-01-01T12:00:00.000Z'
/**
 * Without a percentage the history is empty, which is not the same as a history at 0.
 */
const heard = (percentageCompleted?: number): PlayerEpisode => {
  return {id: 'a', lastUpdatedts: Date.parse(loadedAt), listeningHistory: {items: percentageCompleted === undefined ? [] : [{percentageCompleted}]}}
}
const queued = (percentageCompleted: number) => ({percentageCompleted, historyEpisodeID: null})
/**
 * Against the load time of 12:00, a save at 12:01 is newer and one at 11:59 is older.
 */
const lastSave = (episodeID: string, time: string) => ({episodeID, historyEpisodeID: null, percentageCompleted: 70, updatedAt: `2024-01-01T${time}:00.000Z`})

test.each([
  ['where the server says', heard(40), null, null, {savedPercentage: 40, shouldSeek: true, shouldRestart: false}],
  ['at the start when it is new', heard(), null, null, {savedPercentage: 0, shouldSeek: false, shouldRestart: false}],
  ['at the start when it is finished', heard(95), null, null, {shouldRestart: true}],
  ['where this device was, when the server does not know yet', heard(40), queued(60), null, {savedPercentage: 60}],
  ['at the start when it was marked unplayed offline', heard(96), queued(0), null, {savedPercentage: 0, shouldRestart: false}],
  ['at a save made since it was loaded', heard(40), queued(60), lastSave('a', '12:01'), {savedPercentage: 70}],
  ['not at an older save', heard(40), null, lastSave('a', '11:59'), {savedPercentage: 40}],
  ['not at another episode’s save', heard(40), null, lastSave('b', '12:01'), {savedPercentage: 40}],
])('an episode is taken up %s', (_promise, episode, waiting, mostRecent, expected) => {
  // `toMatchObject` compares just the fields a row lists.
  expect(chooseStart(episode, waiting, mostRecent)).toMatchObject(expected)
})
