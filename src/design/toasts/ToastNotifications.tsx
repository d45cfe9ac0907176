import {useContext, useEffect, useState, useSyncExternalStore} from 'react'
import {createListeners} from '#/platform/listeners'
import {ToastContext} from './contexts'
import {ToastNotification} from './ToastNotification'

let layers: object[] = []
const layerChanges = createListeners()

function changeLayers(next: object[]) {
  layers = next
  layerChanges.notify()
}

/** Renders the toasts above its siblings. A native modal covers the rest of the app, so it has its own layer, and only the newest layer renders them. */
export function ToastNotifications() {
  const [layer] = useState(() => ({}))
  const isNewest = useSyncExternalStore(layerChanges.add, () => layers.at(-1) === layer)
  useEffect(() => {
    changeLayers([...layers, layer])
    return () => changeLayers(layers.filter(other => other !== layer))
  }, [layer])

  const {toasts, removeToast} = useContext(ToastContext)
  if (!isNewest) return null
  return Object.values(toasts).map((toast, index) => <ToastNotification key={toast.key} toast={toast} index={index} close={() => removeToast(toast.key)} />)
}
