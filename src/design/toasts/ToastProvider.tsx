import {type ReactNode, useCallback, useEffect, useMemo, useRef, useState} from 'react'
import {error, warn} from '#/core/logger/logger'
import {useUserId} from '#/data/session/currentUser'
import {announce} from '#/design/accessibility/useAnnouncement'
import {type Toast, ToastContext, type Toasts, toastTypes} from './contexts'
import {setToastRenderer} from './showToast'

function validate({type, text, key}: Partial<Toast>): string | undefined {
  if (!type || !text || !key) return 'Toast Validation Error: Toast must contain type, text, and key properties'
  if (!Object.hasOwn(toastTypes, type)) return `Toast Validation Error: Toast type must be one of: ${Object.values(toastTypes).join(',')}`
}

export function ToastProvider({children}: {children: ReactNode}) {
  const [toasts, setState] = useState<Toasts>({})
  // Several toasts may be added or removed before the next render, when `toasts` would be stale.
  const latest = useRef(toasts)

  const setToasts = useCallback((next: Toasts) => {
    latest.current = next
    setState(next)
  }, [])

  const removeToast = useCallback(
    (storedKey: string) => {
      const {[storedKey]: removed, ...others} = latest.current
      if (removed) setToasts(others)
    },
    [setToasts],
  )

  const showToastNotification = useCallback(
    (toast: Toast) => {
      const key = `toast-notification-${toast.key}`
      const problem = validate(toast)
      if (problem) error('showToastNotification', `Error: ${problem}`)
      else if (latest.current[key]) warn('You tried to render a toast while a toast with the same key was still up')
      else {
        setToasts({...latest.current, [key]: {...toast, key}})
        announce(toast.text)
      }
      return () => removeToast(key)
    },
    [removeToast, setToasts],
  )

  useEffect(() => setToastRenderer(showToastNotification), [showToastNotification])

  // Toasts of a user who has signed out must not stay.
  const user = useUserId()
  // biome-ignore lint/correctness/useExhaustiveDependencies: clears the toasts when the user changes
  useEffect(() => () => setToasts({}), [user, setToasts])

  const value = useMemo(() => ({toasts, setToasts, removeToast, showToastNotification, toastTypes}), [toasts, setToasts, removeToast, showToastNotification])
  return <ToastContext value={value}>{children}</ToastContext>
}
