import {type ReactNode, useMemo} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {MobileTrackPlayerAPIContext, MobileTrackPlayerContext} from '../contexts'
import {phoneDevice} from '../media'

/** The phone's own player for components. */
export function MobileTrackPlayerProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const commands = useMemo(() => dispatch(phoneDevice()), [dispatch])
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
