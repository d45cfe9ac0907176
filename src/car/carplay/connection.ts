import {useEffect} from 'react'
import {trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setAlertTemplateDisplayed, setCarplayConnected, setListImageSize, setMaximumListItems} from '#/data/store/slices/carplay'
import {AlertTemplate, CarPlay, ListTemplate, TabBarTemplate} from '#/platform/carplay/carplay'
import type {ConnectedCar} from '#/platform/carplay/contract'
import {generateCarPlayId, TABS} from './templates'

const SMALLEST_IMAGE = 400

/** Subscribes to the connection of a head unit, also if one is connected already. Returns a cleanup function for `useEffect`. */
function subscribeToHeadUnit(onConnect: (car: ConnectedCar) => void, onDisconnect: () => void) {
  if (!CarPlay.platformAndVersionSupported) return
  CarPlay.registerOnConnect(onConnect)
  CarPlay.registerOnDisconnect(onDisconnect)
  if (CarPlay.connected) {
    trace('[CarPlay] - Check for Connection')
    CarPlay.bridge.checkForConnection()
  }
  return () => {
    CarPlay.unregisterOnConnect(onConnect)
    CarPlay.unregisterOnDisconnect(onDisconnect)
  }
}

/** Stores whether a head unit is connected, and its limits, while a user is signed in. */
export function useCarPlayConnected() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    const onDisconnect = () => void dispatch(setCarplayConnected(false))
    const onConnect = ({width, maximumListItemCount}: ConnectedCar) => {
      const imageSize = width ? Math.max(width * 3, SMALLEST_IMAGE) : 0
      dispatch(setListImageSize(imageSize))
      dispatch(setMaximumListItems(maximumListItemCount))
      trace(`[CarPlay] - onConnect - listImageSize = ${imageSize} maximumListItemCount = ${maximumListItemCount}`)
      dispatch(setCarplayConnected(true))
    }
    const unsubscribe = subscribeToHeadUnit(onConnect, onDisconnect)
    return () => {
      unsubscribe?.()
      // The next user must not see this user's lists.
      onDisconnect()
    }
  }, [dispatch])
  return {isCarPlayConnected: useAppSelector(state => state.carplay.connected)}
}

/** Replaces everything on the head unit with empty tabs that ask the user to sign in. */
export function emptyHeadUnit() {
  const templates = Object.values(TABS).map(
    ({title, tabSymbol}) => new ListTemplate({id: generateCarPlayId(), title, tabSymbol, sections: [{items: []}], emptyViewSubtitleVariants: [SIGN_IN]}),
  )
  CarPlay.setRootTemplate(new TabBarTemplate({id: 'cproot', title: 'CarPlay Root', templates}))
}

const SIGN_IN = 'Please login on the Brimola App and head to the Home screen'

/** While signed out, the head unit only shows a request to sign in on the phone. */
export function useSignedOutCarPlay() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    const onConnect = () => {
      emptyHeadUnit()
      CarPlay.presentTemplate(new AlertTemplate({titleVariants: [SIGN_IN]}))
      dispatch(setAlertTemplateDisplayed(true))
    }
    return subscribeToHeadUnit(onConnect, () => void dispatch(setAlertTemplateDisplayed(false)))
  }, [dispatch])
}
