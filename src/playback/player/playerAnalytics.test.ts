import {expect, test} from 'vitest'
import {EVENT_SOURCE} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import {initialState as player} from '#/data/store/slices/audioPlayer'
import {initialState as media} from '#/data/store/slices/media'
import {attributePlayerEvent} from './playerAnalytics'

const byHand = {...player, playSource: EVENT_SOURCE.FROM_APP_MANUAL, pauseSource: EVENT_SOURCE.FROM_APP_MANUAL, seekSource: EVENT_SOURCE.FROM_APP_MANUAL}
const inCar = {...media, hasAttachedToAndroidAuto: true}
const pausedInCar = {...inCar, lastAndroidAutoEvent: EVENTS.PLAYER_PAUSE}

test.each([
  ['a pause without a car counts for the phone', EVENTS.PLAYER_PAUSE, media, byHand, 'phone'],
  ['a pause pressed in the car counts as a command of the car', EVENTS.PLAYER_PAUSE, pausedInCar, byHand, 'carCommand'],
  ['a pause pressed in the app moves playback back to the phone', EVENTS.PLAYER_PAUSE, inCar, byHand, 'backToPhone'],
  ['a pause from the lock screen still counts for the car', EVENTS.PLAYER_PAUSE, inCar, player, 'car'],
  ['loading an episode outside the car moves playback back to the phone', EVENTS.PLAYER_ONLOAD, inCar, player, 'backToPhone'],
  ['events that only measure playback never do', EVENTS.ENGAGED_LISTEN, inCar, byHand, 'car'],
])('%s', (_title, event, mediaState, playerState, expected) => {
  expect(attributePlayerEvent(event, mediaState, playerState)).toBe(expected)
})
