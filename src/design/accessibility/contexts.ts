import {createContext} from 'react'

/** Without a provider, bold text is off. */
export const AccessibilityInfoContext = createContext<{boldTextEnabled: boolean} | undefined>(undefined)
