import {useEffect, useState} from 'react'
import {errorText, trace, warn} from '#/core/logger/logger'
import {DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {showNotice} from '#/data/modal/notices'
import {SCREEN_HOME} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AndroidAutoModule} from '#/platform/androidAuto/androidAuto'
import {ifStillMounted} from '#/platform/async/staleResponses'

/** False once the user has answered the dialog. */
async function loadAAModalDisplayStatus(): Promise<boolean> {
  const value = await getAsyncStorageItem<boolean>(DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY, true)
  trace(`[Android Auto] - Display Modal: ${value} - ${typeof value}`)
  return value
}

export async function writeAAModalDisplayStatus({value = true} = {}): Promise<void> {
  trace(`[Android Auto] - Write Modal Display Status: ${value}`)
  await setAsyncStorageItem(DISPLAY_ANDROID_AUTO_MODAL_ASYNC_KEY, value)
}

async function shouldRequestPermission(): Promise<boolean> {
  const isGranted = await AndroidAutoModule.getDrawOverAppsPermission()
  trace(`[Android Auto] - Draw Over App Permission: ${isGranted}`)
  return !isGranted && (await loadAAModalDisplayStatus())
}

/** Android Auto needs the permission to display over other apps. Shows the dialog on Home, once per app start. */
export function usePermissionRequest() {
  const dispatch = useAppDispatch()
  const [isPending, setIsPending] = useState(false)
  useEffect(
    () =>
      ifStillMounted(shouldRequestPermission(), setIsPending, failure =>
        warn('[Android Auto] - Error checking draw over permission', {error: errorText(failure)}),
      ),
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
