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
  ['a pause without a car is the phone’s', EVENTS.PLAYER_PAUSE, media, byHand, 'phone'],
  ['a pause pressed in the car is the car’s', EVENTS.PLAYER_PAUSE, pausedInCar, byHand, 'carCommand'],
  ['a pause pressed in the application takes playback back', EVENTS.PLAYER_PAUSE, inCar, byHand, 'backToPhone'],
  ['a pause from the lock screen leaves it with the car', EVENTS.PLAYER_PAUSE, inCar, player, 'car'],
  ['an episode that the car did not choose takes playback back', EVENTS.PLAYER_ONLOAD, inCar, player, 'backToPhone'],
  ['what only measures listening never does', EVENTS.ENGAGED_LISTEN, inCar, byHand, 'car'],
])('%s', (_promise, event, mediaState, playerState, expected) => {
  expect(attributePlayerEvent(event, mediaState, playerState)).toBe(expected)
})
