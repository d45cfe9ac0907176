import {useEffect, useState} from 'react'
import {errorText, trace, warn} from '#/core/logger/logger'
import {DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {showNotice} from '#/data/modal/notices'
import {SCREEN_HOME} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AndroidAutoModule} from '#/platform/androidAuto/androidAuto'
import {ifStillMounted} from '#/platform/async/staleResponses'

/** Whether the listener may still be asked for the permission. */
async function loadAAModalDisplayStatus(): Promise<boolean> {
  const value = await getAsyncStorageItem<boolean>(DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY, true)
  trace(`[Android Auto] - Display Modal: ${value} - ${typeof value}`)
  return value
}

export async function writeAAModalDisplayStatus({value = true} = {}): Promise<void> {
  trace(`[Android Auto] - Write Modal Display Status: ${value}`)
  await setAsyncStorageItem(DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY, value)
}

async function isPermissionWanted(): Promise<boolean> {
  const isGranted = await AndroidAutoModule.getDrawOverAppsPermission()
  trace(`[Android Auto] - Draw Over App Permission: ${isGranted}`)
  return !isGranted && (await loadAAModalDisplayStatus())
}

/** The car wants to display over other applications: the listener is asked on Home, once in a start. */
export function usePermissionRequest() {
  const dispatch = useAppDispatch()
  const [isPending, setIsPending] = useState(false)
  useEffect(
    () =>
      ifStillMounted(isPermissionWanted(), setIsPending, failure => warn('[Android Auto] - Error checking draw over permission', {error: errorText(failure)})),
    [],
  )
  const isAtHome = useAppSelector(state => state.screen.currentScreen === SCREEN_HOME)
  useEffect(() => {
    if (!isPending || !isAtHome) return
    setIsPending(false)
    trace('[Android Auto] - Displaying Modal')
    dispatch(showNotice('androidAuto'))
  }, [dispatch, isPending, isAtHome])
}
