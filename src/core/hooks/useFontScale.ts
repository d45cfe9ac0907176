import {useEffect, useState} from 'react'
import {getFontScale} from '#/core/deviceInfo'
import {phone} from '#/platform/phone/phone'

/** iOS applies another text size while the application runs. */
export function useFontScale(): number {
  const [fontScale, setFontScale] = useState(getFontScale)
  useEffect(() => {
    if (phone.os === 'ios') return phone.onAppState(state => state === 'active' && setFontScale(getFontScale()))
  }, [])
  return fontScale
}
