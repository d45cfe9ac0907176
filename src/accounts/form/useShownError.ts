import {type ComponentRef, createContext, useContext, useEffect, useRef} from 'react'
import type {View} from 'react-native'
import {useSpoken} from '#/design/accessibility/useSpoken'

type Place = ComponentRef<typeof View>

/** Scrolls the form up to a part of it that has been left behind. */
export const RevealContext = createContext<(part: Place) => void>(() => {})

/** What is wrong is said, and comes into sight: whoever pressed the button below it may have scrolled it away. */
export function useShownError(error?: string | null | false) {
  const place = useRef<Place>(null)
  const reveal = useContext(RevealContext)
  useSpoken(error)
  useEffect(() => {
    if (error && place.current) reveal(place.current)
  }, [error, reveal])
  return place
}
