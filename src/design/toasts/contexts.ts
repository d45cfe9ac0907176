import {createContext} from 'react'
import type {StyleProp, TextStyle} from 'react-native'

export const toastTypes = {success: 'success', error: 'error'} as const

export type Toast = {
  type: keyof typeof toastTypes
  text: string
  /** What the notice is about. A second toast with the key of one still shown is refused. */
  key: string
  button?: {label: string; labelStyle?: StyleProp<TextStyle>; onPress: () => void}
  /** Milliseconds. */
  closeTime?: number
  closeAutomatically?: boolean
}

/** By stored key, the lowest bar first. */
export type Toasts = Readonly<Record<string, Toast>>

type ToastContextValue = {
  toasts: Toasts
  setToasts: (toasts: Toasts) => void
  removeToast: (storedKey: string) => void
  /** Shows a bar and returns a function that takes it away at once. */
  showToastNotification: (toast: Toast) => () => void
  toastTypes: typeof toastTypes
}

export const ToastContext = createContext({} as ToastContextValue)
