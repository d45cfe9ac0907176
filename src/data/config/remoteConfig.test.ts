import {expect, test} from 'vitest'
import {defaultConfig} from '#/core/config/defaults'
import {getUsableConfig} from './remoteConfig'

test.each([
  ['a key of the wrong type is ignored', {onboarding: 'hello', filter_languages: {}, support_url: null, abr: []}, {}],
  ['an object replaces the previous one completely', {ping_check: {interval: 60000}}, {ping_check: {interval: 60000}}],
  [
    'a property of the wrong type gets its default',
    {video: {enabled: 'yes', maxHttpConn: 4}, onboarding: {third_party: {loading: {}}}},
    {video: {enabled: true, maxHttpConn: 4}, onboarding: {third_party: {loading: defaultConfig.onboarding.third_party.loading}}},
  ],
  ['a number may be a string', {network_check_timeout_ms: '3000', offline_buffer_duration_ms: 'soon'}, {network_check_timeout_ms: 3000}],
  [
    'times and speeds must be above 0 and URLs must not be empty, but other numbers may be 0 and pictures empty',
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
    'invalid items are removed from arrays, and invalid properties from their items',
    {audioplayer_playback_speeds: [1, null, 2], wordmark_list: [{name: 'Kids', value: 'home-kids', image: 5}, 'home']},
    {audioplayer_playback_speeds: [1, 2], wordmark_list: [{name: 'Kids', value: 'home-kids'}]},
  ],
  ['home pages without a value are ignored', {wordmark_list: [{name: {en: 'Kids'}, value: {en: 'home-kids'}}]}, {}],
  ['unknown keys pass', {braze_content_cards_label: 'summer', site_mode: {mapping: {'home-new': 'NEW'}}}, undefined],
  ['a document that is not an object is ignored', ['video'], {}],
])('%s', (_title, settings, usable) => expect(getUsableConfig(settings)).toEqual(usable ?? settings))

test('valid values keep their identity, so that nothing re-renders', () => {
  const settings = {site_mode: {defaultModes: ['HOME'], mapping: {}}, filter_languages: [{key: 'English', code: 'en'}]}
  expect(getUsableConfig(settings).site_mode).toBe(settings.site_mode)
  expect(getUsableConfig(settings).filter_languages).toBe(settings.filter_languages)
})
