import {type ComponentRef, useEffect, useRef} from 'react'
import {useWindowDimensions, type View} from 'react-native'
import {SCREEN_EPISODE, SCREEN_HOME, SCREEN_LIBRARY_MY_SHOWS, SCREEN_PLAYER, SCREEN_SEARCH, SCREEN_SHOW} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import type {ContentCard} from '#/data/store/slices/brazeContentCards'
import {marketing} from '#/platform/marketing/marketing'
import {useFooterHeight} from '../footerHeight'
import {CONTENT_CARD_PLACEMENT} from './contentCards'

const SCREENS: Record<string, string> = {
  [CONTENT_CARD_PLACEMENT.HOME]: SCREEN_HOME,
  [CONTENT_CARD_PLACEMENT.SEARCH]: SCREEN_SEARCH,
  [CONTENT_CARD_PLACEMENT.SERIES]: SCREEN_SHOW,
  [CONTENT_CARD_PLACEMENT.LIBRARY]: SCREEN_LIBRARY_MY_SHOWS,
  [CONTENT_CARD_PLACEMENT.PLAYER]: SCREEN_PLAYER,
  [CONTENT_CARD_PLACEMENT.EPISODE_DETAILS]: SCREEN_EPISODE,
}
const POLL_INTERVAL_MS = 500

/** Reports an impression once a card is visible: on the focused screen, and scrolled into view. Returns the ref for the card's content. */
export function useImpression({id, extras: {screen: place}}: ContentCard) {
  const content = useRef<ComponentRef<typeof View>>(null)
  const reported = useRef<string>(undefined)
  const isInFront = useAppSelector(({screen}) => screen.appState === 'active' && screen.currentScreen === SCREENS[place])
  const {width, height} = useWindowDimensions()
  const footerHeight = useFooterHeight()
  const bottom = place === CONTENT_CARD_PLACEMENT.PLAYER ? height : height - footerHeight

  useEffect(() => {
    if (!isInFront || reported.current === id) return
    const checkVisibility = () =>
      content.current?.measureInWindow((x, y, ownWidth, ownHeight) => {
        const isInView = x < width && x + ownWidth > 0 && y < bottom && y + ownHeight > 0
        if (!isInView || reported.current === id) return
        reported.current = id
        clearInterval(timer)
        marketing.logContentCardImpression(id)
      })
    const timer = setInterval(checkVisibility, POLL_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [id, isInFront, width, bottom])

  return content
}
