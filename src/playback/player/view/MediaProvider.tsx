import {type ReactNode, useMemo} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {airplayAnalytic} from '#/data/analytics/track'
import {useAppDispatch} from '#/data/store/hooks'
import {setIsAirplay} from '#/data/store/slices/media'
import {airplay} from '#/platform/airplay/airplay'
import {phone} from '#/platform/phone/phone'
import {MediaAPIContext} from '../contexts'
import {media} from '../media'

/** Provides the media commands to all screens. They go to the device that is playing. */
export function MediaProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const commands = useMemo(() => dispatch(media()), [dispatch])
  return (
    <MediaAPIContext.Provider value={commands}>
      {children}
      {phone.os === 'ios' && <AirplayReporter />}
    </MediaAPIContext.Provider>
  )
}

function AirplayReporter() {
  const dispatch = useAppDispatch()
  const isAirplay = airplay.useConnected()
  useNonInitialEffect(() => {
    dispatch(setIsAirplay({isAirplay}))
    if (isAirplay) airplayAnalytic('Session Starting', 'connected')
    else airplayAnalytic('Session Ending', 'disconnected')
  }, [dispatch, isAirplay])
  return null
}
