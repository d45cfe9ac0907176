import {type ReactNode, useEffect, useMemo} from 'react'
import {useCloudinaryID} from '#/core/hooks/useCloudinaryID'
import {errorText, trace, warn} from '#/core/logger/logger'
import {TRACK_PLAYER_UI_STATE_PAUSED} from '#/core/names/player'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppDispatch} from '#/data/store/rootReducer'
import {phone} from '#/platform/phone/phone'
import {changePlaybackRate, pause, resume, setSeekPosition, skipBackward, skipForward} from '../commands'
import {type DeviceCommands, MobileTrackPlayerAPIContext, MobileTrackPlayerContext} from '../contexts'
import {play} from '../loading'
import {setTrackPlayerUIState} from '../playerState'

const RESUME_AFTER_MS = 750

/** iOS may leave playback paused after a seek. Plays on once the last of a series of skips is over. */
function createResumeAfterSkips(dispatch: AppDispatch) {
  let pending: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(pending)
  const schedule = () => {
    if (phone.os !== 'ios') return
    cancel()
    pending = setTimeout(() => void dispatch(resume()).catch(failure => warn(`resume after a skip: ${errorText(failure)}`)), RESUME_AFTER_MS)
  }
  return {schedule, cancel}
}

/** The phone's own player, as the device that plays while no other one is connected. */
export function MobileTrackPlayerProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const cloudinaryID = useCloudinaryID()
  const aheadSeconds = useAppSelector(state => state.config.audioplayer_jump_ahead_seconds) || 30
  const backSeconds = useAppSelector(state => state.config.audioplayer_skip_back_seconds) || 15
  const isInTransition = useAppSelector(state => state.audioPlayer.isInTransition)

  const resumeAfterSkips = useMemo(() => createResumeAfterSkips(dispatch), [dispatch])
  useEffect(() => {
    if (isInTransition) resumeAfterSkips.cancel()
  }, [isInTransition, resumeAfterSkips])
  useEffect(() => resumeAfterSkips.cancel, [resumeAfterSkips])

  const commands = useMemo<DeviceCommands>(
    () => ({
      play: () => dispatch(play({cloudinaryID, manual: true})),
      pause: () => dispatch(pause({manual: true})),
      seek: positionSeconds => void dispatch(setSeekPosition({seekTs: Math.round(positionSeconds), manual: true})),
      skipForward(resumeAfter = false) {
        if (resumeAfter) resumeAfterSkips.schedule()
        return dispatch(skipForward({seconds: aheadSeconds, manual: true}))
      },
      skipBackward(resumeAfter = false) {
        if (resumeAfter) resumeAfterSkips.schedule()
        return dispatch(skipBackward({seconds: backSeconds, manual: true}))
      },
      setPlaybackRate: speed => void dispatch(changePlaybackRate({speed})),
      async loadMedia({autoplay = false, fromAutoplay = false}) {
        if (!autoplay) {
          dispatch(setTrackPlayerUIState(TRACK_PLAYER_UI_STATE_PAUSED))
          return
        }
        trace('Continuous Playback Enabled: Autoplaying Episode ')
        await dispatch(play({cloudinaryID, fromAutoplay}))
      },
    }),
    [dispatch, cloudinaryID, aheadSeconds, backSeconds, resumeAfterSkips],
  )

  return (
    <MobileTrackPlayerAPIContext.Provider value={commands}>
      <PhoneState>{children}</PhoneState>
    </MobileTrackPlayerAPIContext.Provider>
  )
}

/** Apart from the commands, since it changes with every second that is heard. */
function PhoneState({children}: {children: ReactNode}) {
  const paused = useAppSelector(state => state.audioPlayer.paused)
  const percentageCompleted = useAppSelector(state => state.audioPlayer.percentageCompleted)
  const position = useAppSelector(state => state.audioPlayer.position)
  const isPlaying = useAppSelector(state => state.audioPlayer.isPlaying)
  const value = useMemo(() => ({paused, percentageCompleted, position, isPlaying, loading: false}), [paused, percentageCompleted, position, isPlaying])
  return <MobileTrackPlayerContext.Provider value={value}>{children}</MobileTrackPlayerContext.Provider>
}
