import {createContext} from 'react'

/** Without a provider bold text counts as off. */
export const AccessibilityInfoContext = createContext<{boldTextEnabled: boolean} | undefined>(undefined)
