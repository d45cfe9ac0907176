import {expect, test} from 'vitest'
import {shownBadges} from './shownBadges'

const everything = {explicit: true, mediaFeatureKeywords: ['atmos', 'video']}
const plusOnIphone = {isVideoEnabled: true, isPlusUser: true, isAtmosCompatible: true}

test.each([
  ['a plus listener sees what the device can play', everything, plusOnIphone, ['explicit', 'video', 'atmos']],
  ['a free listener is promised no Dolby Atmos', everything, {...plusOnIphone, isPlusUser: false}, ['explicit', 'video']],
  ['nor is a device that cannot play it', everything, {...plusOnIphone, isAtmosCompatible: false}, ['explicit', 'video']],
  ['no video badge while videos are switched off', everything, {...plusOnIphone, isVideoEnabled: false}, ['explicit', 'atmos']],
  ['a bonus episode says so', {episodeType: 'bonus' as const}, plusOnIphone, ['bonus']],
  ['a full episode needs no badge', {episodeType: 'full' as const}, plusOnIphone, []],
])('%s', (_promise, episode, situation, badges) => expect(shownBadges({episode, ...situation})).toEqual(badges))
