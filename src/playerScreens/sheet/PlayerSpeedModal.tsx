import {useContext} from 'react'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {type SpeedItem, usePlaybackSpeeds} from '#/playback/player/calculations'
import {MediaAPIContext} from '#/playback/player/contexts'
import {HalfSheet} from './HalfSheet'

/** `speed` is the current speed when the sheet opens. */
export function PlayerSpeedModal({speed}: {speed: number}) {
  const {setPlaybackRate} = useContext(MediaAPIContext)
  const choose = ({value, label}: SpeedItem) => {
    void setPlaybackRate(value)
    trackEvent(EVENTS.ITEM_SELECTED, {
      object_label: label,
      object_type: ANALYTICS_ITEM_SELECTED_VALUES.TEXT_LINK,
      screen_name: ANALYTICS_SCREEN_NAMES.PLAYER,
    })
  }
  return <HalfSheet data={usePlaybackSpeeds(speed)} onOptionSelected={choose} selectedValue={speed} titleText="Playback Speed" idPrefix="playback-speed-" />
}
