import {type ReactNode, useEffect, useMemo, useState} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {phone} from '#/platform/phone/phone'
import {AccessibilityInfoContext} from './contexts'
import {pressLinksWithEnter} from './keyboard'

type AccessibilityInfoProviderProps = {children: ReactNode; defaultBoldTextEnabled?: boolean}

export function AccessibilityInfoProvider({children, defaultBoldTextEnabled = false}: AccessibilityInfoProviderProps) {
  const [boldTextEnabled, setBoldTextEnabled] = useState(defaultBoldTextEnabled)

  useEffect(() => {
    phone.boldText().then(setBoldTextEnabled, failure => warn('AccessibilityInfoProvider', {error: errorText(failure)}))
    return phone.onBoldText(setBoldTextEnabled)
  }, [])

  useEffect(pressLinksWithEnter, [])

  const info = useMemo(() => ({boldTextEnabled}), [boldTextEnabled])
  return <AccessibilityInfoContext value={info}>{children}</AccessibilityInfoContext>
}
