import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {errorText, trace} from '#/core/logger/logger'
import {SLEEPTIMER_MODAL_KEY} from '#/core/names/modalKeys'
import {SLEEP_TIMER_EPISODE_END, SLEEP_TIMER_OFF, type SleepTimerValue} from '#/core/names/player'
import {ANALYTICS_ITEM_SELECTED_VALUES, ANALYTICS_SCREEN_NAMES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {setModal} from '#/data/modal/modal'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {calculateSleepTimeRemaining, hasSleepTimerExpired} from '#/playback/player/calculations'
import {pause} from '#/playback/player/commands'
import {setSleepTimer} from '#/playback/player/playerState'
import {HalfSheet, overPlayer} from './HalfSheet'

const AT_EPISODE_END = 'When Current Episode Ends'
const HEADER_HEIGHT = 35

const options: {label: string; value: SleepTimerValue; id: string}[] = [
  {label: 'Off', value: SLEEP_TIMER_OFF, id: 'off'},
  {label: 'In 5 Minutes', value: 5, id: '5'},
  {label: 'In 10 Minutes', value: 10, id: '10'},
  {label: 'In 15 Minutes', value: 15, id: '15'},
  {label: 'In 30 Minutes', value: 30, id: '30'},
  {label: 'In 45 Minutes', value: 45, id: '45'},
  {label: 'In One Hour', value: 60, id: '60'},
  {label: AT_EPISODE_END, value: SLEEP_TIMER_EPISODE_END, id: 'episode-end'},
]

export const openSleepTimer = () =>
  setModal(SLEEPTIMER_MODAL_KEY, {renderChild: () => <SleepTimerSheet trackingScreenName={ANALYTICS_SCREEN_NAMES.PLAYER} />, style: overPlayer})

export function SleepTimerSheet({trackingScreenName = ''}: {trackingScreenName?: string}) {
  const dispatch = useAppDispatch()
  const value = useAppSelector(state => state.audioPlayer.sleepTimerValue)

  const choose = (option: (typeof options)[number]) => {
    dispatch(setSleepTimer(option.value))
    if (!trackingScreenName) return
    trackEvent(EVENTS.ITEM_SELECTED, {
      object_label: option.label,
      object_type: ANALYTICS_ITEM_SELECTED_VALUES.RADIO_BUTTON,
      screen_name: trackingScreenName,
    })
  }
  return (
    <HalfSheet
      data={options}
      onOptionSelected={choose}
      selectedValue={value}
      titleText="Sleep Timer"
      renderContentHeader={() => <TimeRemaining value={value} />}
      contentHeaderHeight={HEADER_HEIGHT}
      idPrefix="sleep-timer-"
    />
  )
}

function TimeRemaining({value}: {value: SleepTimerValue}) {
  const dispatch = useAppDispatch()
  const expiration = useAppSelector(state => state.audioPlayer.sleepTimerExpiration)
  const isPausedHere = useAppSelector(({audioPlayer, chromecast}) => audioPlayer.paused && !chromecast.connected)
  const [, rerender] = useState(0)
  const isCounting = typeof value === 'number'

  useEffect(() => {
    if (!isCounting) return
    const tick = () => {
      rerender(Date.now())
      // Playback checks the timer only while it plays, so a timer that expires during a pause is handled here.
      if (!isPausedHere || !hasSleepTimerExpired(expiration)) return
      dispatch(setSleepTimer(SLEEP_TIMER_OFF))
      dispatch(pause()).catch(failure => trace(`SleepTimerSheet -> pause: ${errorText(failure)}`))
    }
    tick()
    const countdown = setInterval(tick, 1000)
    return () => clearInterval(countdown)
  }, [dispatch, isCounting, isPausedHere, expiration])

  const text = isCounting ? `${calculateSleepTimeRemaining(expiration)} remaining` : value === SLEEP_TIMER_EPISODE_END ? AT_EPISODE_END : ''
  return (
    <View style={[styles.header, value !== SLEEP_TIMER_OFF && styles.running]}>
      <Text textStyle="body12" style={styles.text} testID="sleep-timer-time-remaining">
        {text}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  header: {height: HEADER_HEIGHT, justifyContent: 'center'},
  running: {backgroundColor: colors.Black40},
  text: {textAlign: 'center'},
})
