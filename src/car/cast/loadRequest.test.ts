import {expect, test} from 'vitest'
import {configureImageService} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {type RootState, rootReducer} from '#/data/store/rootReducer'
import {describeLoad} from './loadRequest'

const stream = (url: string) => [{url: {url, contentType: 'mpeg'}}]
const image = (width: number | null) => [{url: 'https://host/picture.jpg', width, height: width}]

function request(episode: Partial<Episode>, entitlement = 'free') {
  const start = rootReducer(undefined, {type: '@@START'} as never)
  const state = {
    ...start,
    audioPlayer: {...start.audioPlayer, currentEpisode: {id: 'a', media: stream('free'), ...episode}, duration: 1800, speed: 1.5},
    customer: {...start.customer, customer: {id: 'c', entitlement}},
  } as RootState
  return describeLoad(state, {autoplay: true, startTime: 720})?.({session: null, userId: 'ann', mark: '1-f00'})
}

configureImageService({account: 'brimola'})

test('the request contains everything that the receiver needs to play the episode on its own', () => {
  const series = {id: 's', title: 'Salt &amp; Sea', order: 'serialized', genres: {items: [{genre: {id: 'g', name: 'Crime'}}]}} as Episode['series']
  expect(request({title: 'Fish &amp; Chips', releaseDate: '2024-05-01T10:00:00.000Z', series, images: image(1400)})).toMatchObject({
    mediaInfo: {
      contentId: 'a',
      contentUrl: 'free',
      contentType: 'audio/mpeg',
      streamDuration: 1800,
      metadata: {title: 'Fish & Chips', broadcastDate: '2024-05-01T10:00:00Z', images: [{url: 'https://host/picture.jpg', width: 1400}]},
      customData: {id: 'a', mark: '1-f00', seriesTitle: 'Salt & Sea', genres: ['Crime'], seriesOrderSerialized: true},
    },
    customData: {authSession: {userId: 'ann', customerId: 'c'}},
    autoplay: true,
    startTime: 720,
    playbackRate: 1.5,
  })
})

test('images of unknown or large width are resized, and an episode without images has none', () => {
  for (const width of [1401, null]) {
    expect(request({images: image(width)})?.mediaInfo.metadata.images).toEqual([{url: expect.stringContaining('w_3000,h_3000'), width: 3000, height: 3000}])
  }
  expect(request({})?.mediaInfo.metadata.images).toBeUndefined()
})

test('there is no request for a plus episode without the plus tier', () => {
  const exclusive = {media: [], mediaPlus: stream('plus')}
  expect(request(exclusive)).toBeUndefined()
  expect(request(exclusive, 'brimolaPlus')?.mediaInfo.contentUrl).toBe('plus')
})
