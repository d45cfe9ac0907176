import {createContext} from 'react'
import type {StyleProp, TextStyle} from 'react-native'

export const toastTypes = {success: 'success', error: 'error'} as const

export type Toast = {
  type: keyof typeof toastTypes
  text: string
  /** A toast is ignored while another one with the same key is visible. */
  key: string
  button?: {label: string; labelStyle?: StyleProp<TextStyle>; onPress: () => void}
  /** Milliseconds. */
  closeTime?: number
  closeAutomatically?: boolean
}

/** By prefixed key, the lowest toast first. */
export type Toasts = Readonly<Record<string, Toast>>

type ToastContextValue = {
  toasts: Toasts
  setToasts: (toasts: Toasts) => void
  removeToast: (storedKey: string) => void
  /** Shows a toast and returns a function that removes it. */
  showToastNotification: (toast: Toast) => () => void
  toastTypes: typeof toastTypes
}

export const ToastContext = createContext({} as ToastContextValue)
