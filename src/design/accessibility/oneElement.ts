import type {ViewProps} from 'react-native'
import {isAutomation} from '#/core/env'

// A browser reaches each control by itself, and so does test automation.
const speaksForItself = isAutomation || typeof document !== 'undefined'

/** A row that speaks for the control in it: screen readers of phones take both as one element. */
export const asOneElement = (properties: ViewProps): ViewProps => (speaksForItself ? {} : {accessible: true, ...properties})
