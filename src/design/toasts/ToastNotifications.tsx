import {useContext} from 'react'
import {ToastContext} from './contexts'
import {ToastNotification} from './ToastNotification'

export function ToastNotifications() {
  const {toasts, removeToast} = useContext(ToastContext)
  return Object.values(toasts).map((toast, index) => <ToastNotification key={toast.key} toast={toast} index={index} close={() => removeToast(toast.key)} />)
}
