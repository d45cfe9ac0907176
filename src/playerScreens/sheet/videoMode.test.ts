import {expect, test} from 'vitest'
import type {RootState} from '#/data/store/rootReducer'
import {askForVideo, shouldDisplayVideo} from './videoMode'

type Situation = {
  tier?: string
  wifiOnly?: boolean
  network?: string
  loaded?: 'audio' | 'video' | null
  from?: string
  chose?: 'audio' | null
  casting?: boolean
}

const inSituation = ({
  tier = 'brimolaPlus',
  wifiOnly = false,
  network = 'wifi',
  loaded = 'video',
  from = 'https://x/1',
  chose = null,
  casting = false,
}: Situation) =>
  ({
    audioPlayer: {currentEpisode: {mediaFeatureKeywords: ['video']}, mediaTypePlaying: loaded, currentSourceUrl: from, playerScreenSelectedMode: chose},
    customer: {customer: {entitlement: tier}},
    config: {video: {}},
    chromecast: {connected: casting},
    settings: {settings: {videoWifiOnly: wifiOnly}},
    netInfo: {networkType: network, isOffline: network === 'none', isForcedOffline: false},
  }) as unknown as RootState

const stored = {from: '/downloads/1'}
const outside = {wifiOnly: true, network: 'cellular'}

test.each<[string, Situation, boolean, ReturnType<typeof askForVideo>]>([
  ['a plus listener sees the film without having chosen it', {}, true, 'show'],
  ['it stays away for who chose to listen, and comes back without a new load', {chose: 'audio'}, false, 'show'],
  ['a film on a receiver is not shown here a second time', {casting: true}, false, 'show'],
  ['a free listener hears the episode', {tier: 'free', loaded: 'audio'}, false, 'nothing'],
  ['a stored sound file has no picture: it is fetched', {...stored, loaded: 'audio'}, false, 'reload'],
  ['which needs a network', {...stored, loaded: 'audio', network: 'none'}, false, 'goOnline'],
  ['and being offline is said before "Wi-Fi only"', {...stored, loaded: 'audio', network: 'none', wifiOnly: true}, false, 'goOnline'],
  ['mobile data are kept for sound', {...outside, loaded: 'audio'}, false, 'wifiOnly'],
  ['a stored film costs none', {...outside, ...stored}, true, 'show'],
])('%s', (_promise, situation, displayVideo, answer) => {
  const state = inSituation(situation)
  expect([shouldDisplayVideo(state), askForVideo(state)]).toEqual([displayVideo, answer])
})
