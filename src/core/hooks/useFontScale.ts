import {useEffect, useState} from 'react'
import {getFontScale} from '#/core/deviceInfo'
import {phone} from '#/platform/phone/phone'

/** Reads the text size again when the app becomes active, because iOS applies a new one while the app runs. */
export function useFontScale(): number {
  const [fontScale, setFontScale] = useState(getFontScale)
  useEffect(() => {
    if (phone.os === 'ios') return phone.onAppState(state => state === 'active' && setFontScale(getFontScale()))
  }, [])
  return fontScale
}
