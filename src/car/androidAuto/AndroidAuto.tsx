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
import {usePermissionRequest} from './permission'

// The part of the car's browse tree that has to be there before any car is: small, and without a list.

onSignOut({name: 'Android Auto', end: () => BrimolaAndroidAuto.destroy()})

/** Offers the tree to the car. `children` answer what it asks, and are drawn from the first question on. */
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
      {/* The car starts from its roots again for another listener, and when children get the phone or give it back. */}
      <AndroidAutoRoot key={`${userId} ${mode}`}>{children}</AndroidAutoRoot>
    </>
  )
}

function PermissionRequest() {
  usePermissionRequest()
  return null
}

/** Serves the car once the player can play, until its caller is gone. Gives the function that begins anew. */
function useBrowseTree(isLoggedIn: boolean) {
  const isReady = useAppSelector(state => state.audioPlayer.playerInitialized)
  const episodeCount = useAppSelector(state => state.config.carplay.listCounts?.episodeListCount || 100)
  const seasonCount = useAppSelector(state => state.config.carplay.listCounts?.seasonListCount || 150)
  const init = useEffectEvent((reinit: boolean) => BrimolaAndroidAuto.init({episodeCount, isLoggedIn, ...(isLoggedIn && {seasonCount, reinit})}))
  useEffect(() => {
    if (isReady) init(false)
  }, [isReady])
  useEffect(() => () => BrimolaAndroidAuto.destroy(), [])

  const cannotAsk = useAppSelector(isOffline)
  useNonInitialEffect(() => {
    if (!isLoggedIn) return
    trace(`[AndroidAutoRoot] ${cannotAsk ? 'Offline -> goOffline' : 'Offline -> Online Initialize'}`)
    if (cannotAsk) BrimolaAndroidAuto.goOffline()
    else if (isReady) init(true)
  }, [cannotAsk])
}

function AndroidAutoLoggedOut() {
  useBrowseTree(false)
  return null
}

const impression = moduleState('device', () => ({isLogged: false}))

function AndroidAutoRoot({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const [isAsked, setIsAsked] = useState(false)
  // Before the tree is offered, or the first question would be lost.
  useEffect(() => {
    const {TREE_ITEM_SELECTED, PLAYBACK_EVENT} = BrimolaAndroidAuto.getConstants()
    const note = () => {
      if (!impression.value.isLogged) logBrazeFeatureFlagImpression(FEATURE_FLAGS.ANDROID_AUTO)
      impression.value.isLogged = true
    }
    const offTree = BrimolaAndroidAuto.on(TREE_ITEM_SELECTED, () => {
      note()
      setIsAsked(true)
    })
    const offPlayback = BrimolaAndroidAuto.on(PLAYBACK_EVENT, payload => {
      note()
      command(dispatch, payload)
    })
    AndroidAutoModule.turnOffShowWhenLocked()
    return () => {
      offTree()
      offPlayback()
    }
  }, [dispatch])
  useBrowseTree(true)
  return isAsked && children
}

/** What the car's buttons do. The player's analytics then know whose command it was. */
function command(dispatch: AppDispatch, payload: Record<string, unknown>) {
  const names = BrimolaAndroidAuto.getConstants()
  const tell = (event: EventName) => dispatch(setAndroidAutoEvent({event}))
  const player = dispatch(media())
  switch (payload[names.PLAYBACK_EVENT]) {
    case names.PLAY:
      tell(EVENTS.PLAYER_PLAY)
      return void player.play()
    case names.PAUSE:
      tell(EVENTS.PLAYER_PAUSE)
      return void player.pause()
    case names.SKIP_TO_NEXT:
      tell(EVENTS.PLAYER_FAST_FORWARD)
      return player.skipForward()
    case names.SKIP_TO_PREV:
      tell(EVENTS.PLAYER_REWIND)
      return player.skipBackward()
    case names.SEEK_TO: {
      const position = payload[names.SEEK_POS]
      tell(EVENTS.PLAYER_SCRUBEND)
      if (typeof position === 'number') player.seek(position)
    }
  }
}
