import {expect, test} from 'vitest'
import {shownBadges} from './shownBadges'

const everything = {explicit: true, mediaFeatureKeywords: ['atmos', 'video']}
const plusOnIphone = {isVideoEnabled: true, isPlusUser: true, isAtmosCompatible: true}

test.each([
  ['a plus user sees all badges', everything, plusOnIphone, ['explicit', 'video', 'atmos']],
  ['a free user sees no Dolby Atmos badge', everything, {...plusOnIphone, isPlusUser: false}, ['explicit', 'video']],
  ['nor does a device that cannot play it', everything, {...plusOnIphone, isAtmosCompatible: false}, ['explicit', 'video']],
  ['the video badge is hidden while videos are disabled', everything, {...plusOnIphone, isVideoEnabled: false}, ['explicit', 'atmos']],
  ['a bonus episode has a badge', {episodeType: 'bonus' as const}, plusOnIphone, ['bonus']],
  ['a full episode has none', {episodeType: 'full' as const}, plusOnIphone, []],
])('%s', (_title, episode, situation, badges) => expect(shownBadges({episode, ...situation})).toEqual(badges))
