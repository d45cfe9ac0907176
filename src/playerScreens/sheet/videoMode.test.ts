import {expect, test} from 'vitest'
import type {RootState} from '#/data/store/rootReducer'
import {getVideoAction, shouldDisplayVideo} from './videoMode'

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

test.each<[string, Situation, boolean, ReturnType<typeof getVideoAction>]>([
  ['a plus user sees the video by default', {}, true, 'show'],
  ['after choosing audio, the video is hidden, and can be shown again without a reload', {chose: 'audio'}, false, 'show'],
  ['while casting, the video is not shown on the phone', {casting: true}, false, 'show'],
  ['a free user gets audio only', {tier: 'free', loaded: 'audio'}, false, 'nothing'],
  ['with an audio-only download, the video has to be streamed', {...stored, loaded: 'audio'}, false, 'reload'],
  ['streaming it is not possible offline', {...stored, loaded: 'audio', network: 'none'}, false, 'goOnline'],
  ['the offline message takes precedence over "Wi-Fi only"', {...stored, loaded: 'audio', network: 'none', wifiOnly: true}, false, 'goOnline'],
  ['with "Wi-Fi only", no video is streamed over mobile data', {...outside, loaded: 'audio'}, false, 'wifiOnly'],
  ['a downloaded video needs no data', {...outside, ...stored}, true, 'show'],
])('%s', (_title, situation, displayVideo, action) => {
  const state = inSituation(situation)
  expect([shouldDisplayVideo(state), getVideoAction(state)]).toEqual([displayVideo, action])
})
