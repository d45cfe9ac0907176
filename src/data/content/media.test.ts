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

describe('the selected stream', () => {
  test.each([
    ['free users get the free feed', complete, false, 'audio', 'free.mp3'],
    ['free users get no Dolby Atmos', complete, false, 'atmos', undefined],
    ['free users get no video', complete, false, 'video', undefined],
    ['free users get no stream of a plus-only episode', episodeWith([], [stream('plus.mp3')]), false, 'audio', undefined],
    ['plus users get the ad-free stream', complete, true, 'audio', 'plus.mp3'],
    ['Dolby Atmos is found at any position in the list', complete, true, 'atmos', 'atmos.mp3'],
    ['Dolby Atmos falls back to plain audio', episodeWith([], [stream('plus.mp3')]), true, 'atmos', 'plus.mp3'],
    ['plus users fall back to the free stream', withoutPlusAudio, true, 'audio', 'free.mp3'],
    ['video does not fall back to audio', withoutPlusAudio, true, 'video', undefined],
    ['an episode without plain audio has no stream at all', withoutAudio, true, 'video', undefined],
  ] as const)('%s', (_title, episode, isBrimolaPlus, mediaType, address) => {
    expect(getMediaUrl({episode, isBrimolaPlus, mediaType})?.url).toBe(address)
  })

  test('has a MIME type', () => {
    expect(getMediaUrl({episode: complete, isBrimolaPlus: true})).toMatchObject({featureName: null, isAtmosTrack: false, mime: 'audio/mpeg'})
    expect(getMediaUrl({episode: complete, isBrimolaPlus: true, mediaType: 'video'})?.mime).toBe('application/x-mpegurl')
    expect(getMimeTypeFromUrl('film.MP4')).toBe('audio/mpeg')
  })
})

test.each([
  ['Dolby Atmos counts if it is listed after plain audio', [stream('plus.mp3'), atmos, video], true, true],
  ['Dolby Atmos does not count if plain audio is listed after it', [atmos, stream('plus.mp3')], true, false],
  ['a video is not Dolby Atmos', [video], true, false],
  ['free users have no Dolby Atmos', [atmos], false, false],
])('%s', (_title, mediaPlus, isBrimolaPlus, hasAtmos) => {
  expect(episodeHasAtmosTrack({episode: episodeWith([], mediaPlus), isBrimolaPlus})).toBe(hasAtmos)
})

test.each([
  ['only in the plus feed', episodeWith([], [stream('plus.mp3')]), true],
  ['in both feeds', complete, false],
  ['with flags instead of feeds', {id: '1', hasMediaPlus: true, hasMedia: true}, false],
  ['in no feed', {id: '1'}, false],
])('an episode %s is exclusive: %s', (_title, episode, exclusive) => {
  expect(isEpisodeExclusive({episode})).toBe(exclusive)
})

test('the icon is in the corner of the video, not of the box around it', () => {
  const sizes = {boxWidth: 100, boxHeight: 100, iconWidth: 10, iconHeight: 10}
  expect(calculateBottomRightOffsets({videoWidth: 200, videoHeight: 100, ...sizes})).toEqual({right: 5, bottom: 30})
  expect(calculateBottomRightOffsets({videoWidth: 100, videoHeight: 200, ...sizes})).toEqual({right: 30, bottom: 5})
})
