import type {ViewProps} from 'react-native'
import {isAutomation} from '#/core/env'
import {AccessibilityActions} from './vocabulary'

// Browsers and test automation need to reach the control itself.
const isControlReachable = isAutomation || typeof document !== 'undefined'

type OneElement = ViewProps & {
  /** Called on a double tap with a screen reader. */
  onActivate?: () => void
}

/** Accessibility props that make screen readers on phones treat a row and the control in it as one element. */
export function asOneElement({onActivate, ...properties}: OneElement): ViewProps {
  if (isControlReachable) return {}
  if (!onActivate) return {accessible: true, ...properties}
  const {accessibilityActions = [], onAccessibilityAction} = properties
  return {
    accessible: true,
    ...properties,
    // iOS reports a double tap only here. Without it, it presses the centre of the row, which may be empty.
    onAccessibilityTap: onActivate,
    accessibilityActions: [{name: AccessibilityActions.ACTIVATE}, ...accessibilityActions],
    onAccessibilityAction: event => (event.nativeEvent.actionName === AccessibilityActions.ACTIVATE ? onActivate() : onAccessibilityAction?.(event)),
  }
}
