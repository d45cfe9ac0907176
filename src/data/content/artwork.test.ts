import {beforeEach, describe, expect, test} from 'vitest'
import {configureImageService, findAudioHostIdentifier, getEpisodeImage, getEpisodeImageOrCinemagraph, getImageUrlByWidth, isVideoUrl} from './artwork'
import type {DownloadedEpisodeItem, ImageAsset} from './records'

const picture = (width: number | null, folder = 'a'): ImageAsset => ({url: `https://host/${folder}/${width}.jpg`, width})
const images = [picture(3000), picture(300), picture(1400)]
const fetched = (size: string, url: string) => expect.stringMatching(new RegExp(`/me/image/fetch/${size}/${url}$`))

beforeEach(() => configureImageService({account: 'me', hasSpecificWidths: false}))

describe('getImageUrlByWidth returns', () => {
  test.each([
    ['the smallest image that is wide enough, without resizing it', {images, width: 400}, 'https://host/a/1400.jpg'],
    ['the widest image, resized, if none is wide enough', {images, width: 3001}, fetched('w_3001,h_3001', 'https://host/a/3000.jpg')],
    ['an image resized to width and height', {images: [picture(null)], width: 400, height: 200}, fetched('w_400,h_200', 'https://host/a/null.jpg')],
    ['the widest image as it is, if there is no account', {images, width: 3001, account: ''}, 'https://host/a/3000.jpg'],
    ['no image from the deny list', {images, width: 400, denyList: ['https://host/a/1400.jpg']}, 'https://host/a/3000.jpg'],
    ['null if all images are on the deny list', {images: [picture(300)], denyList: ['https://host/a/300.jpg']}, null],
    ["the show's image if it is the same one in a larger size", {images: [picture(300)], width: 400, seriesImages: images}, 'https://host/a/1400.jpg'],
    ["not the show's image if it is a different one", {images: [picture(300, 'b')], width: 400, seriesImages: images, account: ''}, 'https://host/b/300.jpg'],
  ])('%s', (_title, {account = 'me', ...choice}: Parameters<typeof getImageUrlByWidth>[0] & {account?: string}, address) => {
    configureImageService({account})
    expect(getImageUrlByWidth(choice)).toEqual(address)
  })

  test("an image of the surface's own size, if the configuration enables that", () => {
    configureImageService({hasSpecificWidths: true})
    const choice = {images: [picture(300)], width: 400, height: 200, cloudinaryWidth: 406}
    expect(getImageUrlByWidth(choice)).toEqual(fetched('w_406,h_406', 'https://host/a/300.jpg'))
  })
})

describe('the image of an episode is', () => {
  const downloadedEpisodes = [{episodeData: {episode: {id: '1'}}, seriesImagePath: '/large.png', seriesSmallImagePath: '/small.png'}] as DownloadedEpisodeItem[]
  const episode = {id: '1', series: {id: '7', images}}

  test.each([
    ['the file stored with its download', {episode, images, downloadedEpisodes, useSmallThumbnail: true}, {uri: 'file:///small.png'}],
    ['its own', {episode, images: [picture(900, 'own')], downloadedEpisodes: []}, {uri: 'https://host/own/900.jpg'}],
    ["its show's if it has none", {episode, images: []}, {uri: 'https://host/a/1400.jpg'}],
    ["its show's if the server returns null", {episode, images: null}, {uri: 'https://host/a/1400.jpg'}],
    ["the caller's default if the images were not requested", {episode, customDefaultImage: 7}, 7],
  ])('%s', (_title, choice, source) => {
    expect(getEpisodeImage(choice)).toEqual(source)
  })

  test('the cinemagraph of the season or show, if there is one', () => {
    const moving = {...episode, images: [picture(1400)], cinemagraphs: [], season: {id: '7-1', cinemagraphs: [{url: 'season.mp4'}]}}
    const source = getEpisodeImageOrCinemagraph({episode: moving})
    expect(source).toEqual({uri: 'season.mp4'})
    expect([source, getEpisodeImageOrCinemagraph({episode}), 'season.mp4', null].map(isVideoUrl)).toEqual([true, false, false, false])
  })
})

test('the folder in its URL identifies an image', () => {
  expect([findAudioHostIdentifier('https://host/a/1.jpg'), findAudioHostIdentifier('a/b'), findAudioHostIdentifier('a')]).toEqual(['a', 'a', null])
})
