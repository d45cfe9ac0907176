import type {ViewProps} from 'react-native'
import {isAutomation} from '#/core/env'
import {AccessibilityActions} from './vocabulary'

// A browser reaches each control by itself, and so does test automation.
const speaksForItself = isAutomation || typeof document !== 'undefined'

type OneElement = ViewProps & {
  /** What a double tap does. */
  onActivate?: () => void
}

/** A row that speaks for the control in it: screen readers of phones take both as one element. */
export function asOneElement({onActivate, ...properties}: OneElement): ViewProps {
  if (speaksForItself) return {}
  if (!onActivate) return {accessible: true, ...properties}
  const {accessibilityActions = [], onAccessibilityAction} = properties
  return {
    accessible: true,
    ...properties,
    // iOS tells of a double tap here alone, and else presses the middle of the row, where nothing may be.
    onAccessibilityTap: onActivate,
    accessibilityActions: [{name: AccessibilityActions.ACTIVATE}, ...accessibilityActions],
    onAccessibilityAction: event => (event.nativeEvent.actionName === AccessibilityActions.ACTIVATE ? onActivate() : onAccessibilityAction?.(event)),
  }
}
