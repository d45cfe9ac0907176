import {useSyncExternalStore} from 'react'
import {episodePlayer} from '../player/episodePlayer'
import type {Airplay} from './contract'

const subscribe = (onChange: () => void) => {
  const subscription = episodePlayer().addListener('isExternalPlaybackActiveChange', onChange)
  return () => subscription.remove()
}

export const airplay: Airplay = {
  useConnected: () => useSyncExternalStore(subscribe, () => episodePlayer().isExternalPlaybackActive),
  showRoutePicker: () => undefined, // only the system's own button can open the route picker
}
