import {type ReactNode, useEffect, useEffectEvent, useState} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {trace} from '#/core/logger/logger'
import {EVENTS, type EventName} from '#/data/analytics/events'
import {FEATURE_FLAGS, getBrazeFeatureFlag, logBrazeFeatureFlagImpression, useFlags} from '#/data/featureFlags'
import {useUserId} from '#/data/session/currentUser'
import {moduleState, onSignOut} from '#/data/session/signOutHooks'
import {getKnownMode} from '#/data/store/actions/appMode'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {AppDispatch} from '#/data/store/rootReducer'
import {isOffline} from '#/data/store/selectors'
import {setAndroidAutoEvent} from '#/data/store/slices/media'
import {AndroidAutoModule, BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import {media} from '#/playback/player/media'
import {CARPLAY_ROW_LIMIT} from '../vocabulary'
import {usePermissionRequest} from './permission'

// Registers Android Auto's browse tree. Loaded at app start, so the lists themselves are in `children`, which render only once a car connects.

onSignOut({name: 'Android Auto', end: () => BrimolaAndroidAuto.destroy()})

/** Provides the browse tree to the car. `children` render from the car's first request on, and respond to it. */
export function AndroidAuto({children}: {children: ReactNode}) {
  const isSignedIn = useAppSelector(state => state.startup.showAuthenticatedNavigationStack)
  const isSwitchedOn = useFlags(() => getBrazeFeatureFlag(FEATURE_FLAGS.ANDROID_AUTO)?.enabled)
  const userId = useUserId()
  const mode = useAppSelector(getKnownMode)
  if (!isSignedIn) return <AndroidAutoLoggedOut />
  if (!isSwitchedOn || !mode) return null
  return (
    <>
      <PermissionRequest key={userId} />
      {/* The key remounts the tree for another user, and when kids mode starts or ends. */}
      <AndroidAutoRoot key={`${userId} ${mode}`}>{children}</AndroidAutoRoot>
    </>
  )
}

function PermissionRequest() {
  usePermissionRequest()
  return null
}

/** Initializes the browse tree once the player is ready, and again when the network returns. Destroys it on unmount. */
function useBrowseTree(isLoggedIn: boolean) {
  const isReady = useAppSelector(state => state.audioPlayer.playerInitialized)
  const episodeCount = useAppSelector(state => state.config.carplay.listCounts?.episodeListCount || CARPLAY_ROW_LIMIT)
  const seasonCount = useAppSelector(state => state.config.carplay.listCounts?.seasonListCount || 150)
  const init = useEffectEvent((reinit: boolean) => BrimolaAndroidAuto.init({episodeCount, isLoggedIn, ...(isLoggedIn && {seasonCount, reinit})}))
  useEffect(() => {
    if (!isReady) return
    trace(isLoggedIn ? '[AndroidAutoRoot] Initialize' : '[AndroidAutoLoggedOut] Initialize')
    init(false)
  }, [isReady, isLoggedIn])
  useEffect(
    () => () => {
      trace('[AndroidAutoRoot] Destroyed')
      BrimolaAndroidAuto.destroy()
    },
    [],
  )

  const isWithoutNetwork = useAppSelector(isOffline)
  useNonInitialEffect(() => {
    if (!isLoggedIn) return
    trace(`[AndroidAutoRoot] ${isWithoutNetwork ? 'Offline -> goOffline' : 'Offline -> Online Initialize'}`)
    if (isWithoutNetwork) BrimolaAndroidAuto.goOffline()
    else if (isReady) init(true)
  }, [isWithoutNetwork])
}

function AndroidAutoLoggedOut() {
  useBrowseTree(false)
  return null
}

const impression = moduleState('device', () => ({isLogged: false}))

function AndroidAutoRoot({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const [isConnected, setIsConnected] = useState(false)
  // Must run before `useBrowseTree`, or the first request would be missed.
  useEffect(() => {
    const {TREE_ITEM_SELECTED, PLAYBACK_EVENT} = BrimolaAndroidAuto.getConstants()
    const logImpression = () => {
      if (!impression.value.isLogged) logBrazeFeatureFlagImpression(FEATURE_FLAGS.ANDROID_AUTO)
      impression.value.isLogged = true
    }
    const offTree = BrimolaAndroidAuto.on(TREE_ITEM_SELECTED, () => {
      logImpression()
      setIsConnected(true)
    })
    const offPlayback = BrimolaAndroidAuto.on(PLAYBACK_EVENT, payload => {
      logImpression()
      runCommand(dispatch, payload)
    })
    AndroidAutoModule.turnOffShowWhenLocked()
    return () => {
      offTree()
      offPlayback()
    }
  }, [dispatch])
  useBrowseTree(true)
  return isConnected && children
}

/** Runs a command from the car. `setAndroidAutoEvent` lets analytics attribute the player's event to the car. */
function runCommand(dispatch: AppDispatch, payload: Record<string, unknown>) {
  const names = BrimolaAndroidAuto.getConstants()
  const markEvent = (event: EventName) => dispatch(setAndroidAutoEvent({event}))
  const player = dispatch(media())
  switch (payload[names.PLAYBACK_EVENT]) {
    case names.PLAY:
      markEvent(EVENTS.PLAYER_PLAY)
      return void player.play()
    case names.PAUSE:
      markEvent(EVENTS.PLAYER_PAUSE)
      return void player.pause()
    case names.SKIP_TO_NEXT:
      markEvent(EVENTS.PLAYER_FAST_FORWARD)
      return player.skipForward()
    case names.SKIP_TO_PREV:
      markEvent(EVENTS.PLAYER_REWIND)
      return player.skipBackward()
    case names.SEEK_TO: {
      const position = payload[names.SEEK_POS]
      markEvent(EVENTS.PLAYER_SCRUBEND)
      if (typeof position === 'number') player.seek(position)
    }
  }
}
