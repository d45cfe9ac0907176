import {useContext, useEffect, useRef, useState} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {EVENT_SOURCE, EVENT_TYPE, LOADING_FLOW_UI_STATE_LOADING} from '#/core/names/player'
import {EVENTS} from '#/data/analytics/events'
import {getPlayerTrackTimes} from '#/data/content/displayTexts'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setEventSource} from '#/data/store/slices/audioPlayer'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {timer} from '#/platform/timer/timer'
import {MediaAPIContext} from '../contexts'
import {trackAnalytics} from '../playerAnalytics'
import {PlayerSlider} from './PlayerSlider'

/** After a seek the player takes a moment to report the new position. */
const HOLD_MS = 500

type PlayerControlProgressBarProps = {progressBarStyle?: StyleProp<ViewStyle>; forVideo?: boolean; onScrub?: (isScrubbing: boolean) => void}

/** Shows the playback position, except while the user drags and until the player has reached the new position. */
export function PlayerControlProgressBar({progressBarStyle, forVideo = false, onScrub}: PlayerControlProgressBarProps) {
  const dispatch = useAppDispatch()
  const position = useAppSelector(state => state.audioPlayer.position)
  const {seek} = useContext(MediaAPIContext)
  const duration = useAppSelector(state => state.audioPlayer.duration)
  const isLoading = useAppSelector(state => state.audioPlayer.loadingFlowUIState === LOADING_FLOW_UI_STATE_LOADING)
  const [isScrubbing, setIsScrubbing] = useState(false)
  const [override, setOverride] = useState<number | null>(null)
  const episodeID = useAppSelector(state => state.audioPlayer.currentEpisode?.id)
  const scrubbedID = useRef(episodeID)
  const releaseTimer = useRef<number>(undefined)
  useEffect(() => () => timer.clearTimeout(releaseTimer.current), [])

  const shown = override ?? position
  const {timeElapsed, timeRemaining} = isLoading ? {timeElapsed: '0:00', timeRemaining: '0:00'} : getPlayerTrackTimes({position: shown, duration})

  const start = () => {
    timer.clearTimeout(releaseTimer.current)
    dispatch(setEventSource({eventType: EVENT_TYPE.EVENT_SEEK, eventSource: EVENT_SOURCE.FROM_APP_MANUAL}))
    dispatch(trackAnalytics(EVENTS.PLAYER_SCRUBSTART))
    scrubbedID.current = episodeID
    setIsScrubbing(true)
    onScrub?.(true)
    setOverride(position)
  }
  const complete = (target: number) => {
    // Ignored if the episode has ended during the drag, so that the next one is not moved, or if the duration is not known yet.
    if (duration && episodeID === scrubbedID.current) seek(Math.floor(target))
    setIsScrubbing(false)
    onScrub?.(false)
    releaseTimer.current = timer.setTimeout(() => setOverride(null), HOLD_MS)
  }

  return (
    <View style={progressBarStyle}>
      <PlayerSlider duration={duration} position={shown} onSlidingStart={start} onSeek={setOverride} onSlidingComplete={complete} forVideo={forVideo} />
      <View style={styles.times}>
        <Text textStyle="condensed16" style={[styles.time, isScrubbing && styles.scrubbing]} testID="playback-time">
          {timeElapsed}
        </Text>
        <Text textStyle="condensed16" style={styles.time} testID="remaining-time">
          {`-${timeRemaining}`}
        </Text>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  times: {flexDirection: 'row', justifyContent: 'space-between'},
  time: {lineHeight: 16},
  scrubbing: {color: colors.Highlight},
})
