import {type ComponentRef, createContext, useContext, useEffect, useRef} from 'react'
import type {View} from 'react-native'
import {announce} from '#/design/accessibility/useAnnouncement'

type Place = ComponentRef<typeof View>

type FormContextValue = {
  /** Scrolls a part of the form into view. */
  reveal: (part: Place) => void
  /** How often the form was not sent because something is wrong with it. */
  refusals: number
}

export const FormContext = createContext<FormContextValue>({reveal: () => {}, refusals: 0})

/** What is wrong is said and comes into view when it appears, and again after each press that it stops. */
export function useShownError(error?: string | null | false) {
  const place = useRef<Place>(null)
  const form = useContext(FormContext)
  useEffect(() => {
    if (!error) return
    announce(error)
    if (place.current) form.reveal(place.current)
  }, [error, form])
  return place
}
