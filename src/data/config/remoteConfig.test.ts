import {expect, test} from 'vitest'
import {defaultConfig} from '#/core/config/defaults'
import {getUsableConfig} from './remoteConfig'

test.each([
  ['a key of the wrong kind leaves the value in force', {onboarding: 'hello', filter_languages: {}, support_url: null, abr: []}, {}],
  ['a record replaces the former one whole', {ping_check: {interval: 60000}}, {ping_check: {interval: 60000}}],
  [
    'a member of the wrong kind takes its built-in value',
    {video: {enabled: 'yes', maxHttpConn: 4}, onboarding: {third_party: {loading: {}}}},
    {video: {enabled: true, maxHttpConn: 4}, onboarding: {third_party: {loading: defaultConfig.onboarding.third_party.loading}}},
  ],
  ['a number may come as text', {network_check_timeout_ms: '3000', offline_buffer_duration_ms: 'soon'}, {network_check_timeout_ms: 3000}],
  [
    'a time of 0, a speed below it and an empty address are none, other zeros and an empty picture are meant',
    {
      offline_buffer_duration_ms: 0,
      audioplayer_playback_speeds: [0, 1, -1],
      ping_check: {timeout: '0', interval: -1, ipv4: '', limit: 0},
      support_url: '',
      support_email: '',
      home_all_series_image: '',
      search: {limit: 0},
    },
    {audioplayer_playback_speeds: [1], ping_check: defaultConfig.ping_check, home_all_series_image: '', search: {limit: 0}},
  ],
  [
    'an odd entry leaves its list, and an odd member its entry',
    {audioplayer_playback_speeds: [1, null, 2], wordmark_list: [{name: 'Kids', value: 'home-kids', image: 5}, 'home']},
    {audioplayer_playback_speeds: [1, 2], wordmark_list: [{name: 'Kids', value: 'home-kids'}]},
  ],
  ['home pages without an address are no home pages', {wordmark_list: [{name: {en: 'Kids'}, value: {en: 'home-kids'}}]}, {}],
  ['what nobody here knows passes', {braze_content_cards_label: 'summer', site_mode: {mapping: {'home-new': 'NEW'}}}, undefined],
  ['a document that is no record changes nothing', ['video'], {}],
])('%s', (_title, settings, usable) => expect(getUsableConfig(settings)).toEqual(usable ?? settings))

test('a right value stays the very same, so that readers recognise a new one', () => {
  const settings = {site_mode: {defaultModes: ['HOME'], mapping: {}}, filter_languages: [{key: 'English', code: 'en'}]}
  expect(getUsableConfig(settings).site_mode).toBe(settings.site_mode)
  expect(getUsableConfig(settings).filter_languages).toBe(settings.filter_languages)
})
