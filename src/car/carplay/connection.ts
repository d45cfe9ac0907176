import {useEffect} from 'react'
import {trace} from '#/core/logger/logger'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setAlertTemplateDisplayed, setCarplayConnected, setListImageSize, setMaximumListItems} from '#/data/store/slices/carplay'
import {AlertTemplate, CarPlay, ListTemplate, TabBarTemplate} from '#/platform/carplay/carplay'
import type {ConnectedCar} from '#/platform/carplay/contract'
import {generateCarPlayId, TABS} from '../vocabulary'

const SMALLEST_IMAGE = 400

/** Tells of a head unit that connects, or is connected already, until the function it gives is called. */
function followHeadUnit(onConnect: (car: ConnectedCar) => void, onDisconnect: () => void) {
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

/** Keeps the connection of a signed-in listener's head unit in the store, with what it has room for. */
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
    const unfollow = followHeadUnit(onConnect, onDisconnect)
    return () => {
      unfollow?.()
      // Whoever signs in next gets lists of their own.
      onDisconnect()
    }
  }, [dispatch])
  return {isCarPlayConnected: useAppSelector(state => state.carplay.connected)}
}

/** The tabs of nobody, in place of whatever the head unit shows. */
export function emptyHeadUnit() {
  const templates = Object.values(TABS).map(
    ({title, tabSymbol}) => new ListTemplate({id: generateCarPlayId(), title, tabSymbol, sections: [{items: []}], emptyViewSubtitleVariants: [SIGN_IN]}),
  )
  CarPlay.setRootTemplate(new TabBarTemplate({id: 'cproot', title: 'CarPlay Root', templates}))
}

const SIGN_IN = 'Please login on the Brimola App and head to the Home screen'

/** While nobody is signed in, a head unit can only ask for the sign-in on the phone. */
export function useSignedOutCarPlay() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    const onConnect = () => {
      emptyHeadUnit()
      CarPlay.presentTemplate(new AlertTemplate({titleVariants: [SIGN_IN]}))
      dispatch(setAlertTemplateDisplayed(true))
    }
    return followHeadUnit(onConnect, () => void dispatch(setAlertTemplateDisplayed(false)))
  }, [dispatch])
}
