import {describe, expect, test} from 'vitest'
import {calculateBottomRightOffsets, episodeHasAtmosTrack, getMediaUrl, getMimeTypeFromUrl, isEpisodeExclusive} from './media'
import type {Episode, MediaAsset} from './records'

const stream = (url: string, featureName: string | null = null): MediaAsset => ({url: {url, featureName}})
const atmos = stream('atmos.mp3', 'atmos')
const video = stream('film.m3u8', 'video')
const episodeWith = (media: MediaAsset[], mediaPlus: MediaAsset[]): Episode => ({id: '1', media, mediaPlus})

const complete = episodeWith([stream('free.mp3')], [atmos, stream('plus.mp3', ''), video])
const withoutPlusAudio = episodeWith([stream('free.mp3')], [atmos])
const withoutAudio = episodeWith([{url: {url: ''}}], [atmos, video])

describe('the stream that plays', () => {
  test.each([
    ['a free listener hears the free feed', complete, false, 'audio', 'free.mp3'],
    ['a free listener is offered no Dolby Atmos', complete, false, 'atmos', undefined],
    ['a free listener is offered no video', complete, false, 'video', undefined],
    ['a free listener has nothing of a plus-only episode', episodeWith([], [stream('plus.mp3')]), false, 'audio', undefined],
    ['a plus listener hears no ads', complete, true, 'audio', 'plus.mp3'],
    ['Dolby Atmos plays wherever it is listed', complete, true, 'atmos', 'atmos.mp3'],
    ['without Dolby Atmos there is still sound', episodeWith([], [stream('plus.mp3')]), true, 'atmos', 'plus.mp3'],
    ['without an ad-free stream the free one plays', withoutPlusAudio, true, 'audio', 'free.mp3'],
    ['video never falls back to sound', withoutPlusAudio, true, 'video', undefined],
    ['an episode without plain sound does not play at all', withoutAudio, true, 'video', undefined],
  ] as const)('%s', (_title, episode, isBrimolaPlus, mediaType, address) => {
    expect(getMediaUrl({episode, isBrimolaPlus, mediaType})?.url).toBe(address)
  })

  test('tells the player what kind it is', () => {
    expect(getMediaUrl({episode: complete, isBrimolaPlus: true})).toMatchObject({featureName: null, isAtmosTrack: false, mime: 'audio/mpeg'})
    expect(getMediaUrl({episode: complete, isBrimolaPlus: true, mediaType: 'video'})?.mime).toBe('application/x-mpegurl')
    expect(getMimeTypeFromUrl('film.MP4')).toBe('audio/mpeg')
  })
})

test.each([
  ['Dolby Atmos after plain sound counts', [stream('plus.mp3'), atmos, video], true, true],
  ['plain sound after Dolby Atmos takes it back', [atmos, stream('plus.mp3')], true, false],
  ['video changes nothing', [video], true, false],
  ['Dolby Atmos is for plus listeners', [atmos], false, false],
])('%s', (_title, mediaPlus, isBrimolaPlus, answer) => {
  expect(episodeHasAtmosTrack({episode: episodeWith([], mediaPlus), isBrimolaPlus})).toBe(answer)
})

test.each([
  ['only in the plus feed', episodeWith([], [stream('plus.mp3')]), true],
  ['in both feeds', complete, false],
  ['known by its flags alone', {id: '1', hasMediaPlus: true, hasMedia: true}, false],
  ['in no feed', {id: '1'}, false],
])('an episode %s is exclusive: %s', (_title, episode, exclusive) => {
  expect(isEpisodeExclusive({episode})).toBe(exclusive)
})

test('an icon stays in the corner of the video, not of the box around it', () => {
  const sizes = {boxWidth: 100, boxHeight: 100, iconWidth: 10, iconHeight: 10}
  expect(calculateBottomRightOffsets({videoWidth: 200, videoHeight: 100, ...sizes})).toEqual({right: 5, bottom: 30})
  expect(calculateBottomRightOffsets({videoWidth: 100, videoHeight: 200, ...sizes})).toEqual({right: 30, bottom: 5})
})
