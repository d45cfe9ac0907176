import {expect, test} from 'vitest'
import {follow, type Move, type Playhead} from './playhead'

const at = (position: number, more: Partial<Playhead> = {}): Playhead => ({position, at: 0, isRunning: false, ...more})
const playing = at(600, {isRunning: true})
/** Of the application, from 600 to 1200, on iOS. */
const seeking = at(1200, {isRunning: true, seekFrom: 600})

test.each<[what: string, os: 'ios' | 'android', before: Playhead, position: number, moved?: [Move['by'], number]]>([
  ['two seconds of playback at double speed', 'ios', playing, 602],
  ['a time event that comes late', 'android', playing, 600],
  ['a press on skip during playback', 'ios', playing, 611, ['skip', 611]],
  ['a drag during playback', 'android', playing, 1034.2, ['choice', 1034.2]],
  ['four presses on back while paused, which arrive as one jump', 'android', at(600), 540, ['skip', 540]],
  ['three presses on forward', 'android', at(600), 690, ['skip', 690]],
  ['a drag while paused', 'android', at(600), 687.4, ['choice', 687.4]],
  ['a drag while paused by less than the time since then', 'ios', {...at(600), at: -3_600_000}, 687.4, ['choice', 687.4]],
  ['“previous” in a car, which starts over', 'android', at(600), 0, ['previous', 0]],
  ['skipping back to the start', 'android', at(12), 0, ['skip', 0]],
  ['the old position, while a seek is under way', 'ios', seeking, 601],
  ['the new position: the seek has arrived', 'ios', seeking, 1200.4, ['app', 1200]],
  ['a seek to the end, which comes earlier than the player had estimated', 'ios', seeking, 1198.5, ['app', 1200]],
  ['a press during a seek, which iOS counts from the old position', 'ios', seeking, 590, ['skip', 1190]],
  ['a drag during a seek', 'ios', seeking, 300, ['choice', 300]],
])('%s (%s)', (_what, os, before, position, moved) => {
  const [after, move] = follow(before, {position, at: 1000, speed: 2}, os)
  expect(move && [move.by, move.to]).toEqual(moved)
  if (!moved && before.seekFrom !== undefined) expect(after).toBe(before)
})
