import {useCallback, useContext, useLayoutEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {deviceInfo} from '#/core/deviceInfo'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SCREEN_HOME} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {startAnimationWithTiming} from '#/design/animations'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {parseNonBranchLink} from '#/navigation/links/table'
import {getSlideDirection} from './collectionRules'
import {setPersistentWordmark} from './wordmarks/wordmarkActions'
import {WORDMARK_TYPE_DEEPLINK, type Wordmark} from './wordmarks/wordmarks'

const SLIDE_MS = 180

/** Chooses another home page, or follows the link that stands in its place. The rows of a new page come in from the side where its logo stands. `isThere`: they have arrived. */
export function useWordmarkChange(isThere: boolean) {
  const dispatch = useAppDispatch()
  const {saveDeepLink} = useContext(DeeplinkContext)
  const selected = useAppSelector(state => state.wordmark.selectedWordmark)
  const wordmarks = useAppSelector(state => state.config.wordmark_list)
  const [slide] = useState(() => new Animated.Value(0))
  const comesFrom = useRef(0)

  const change = useCallback(
    (wordmark: Wordmark) => {
      if (wordmark.type === WORDMARK_TYPE_DEEPLINK) {
        trackEvent(EVENTS.WORDMARK_SELECTOR_WORDMARK_CTA, {screen_name: SCREEN_HOME, item_selected: wordmark.name})
        saveDeepLink({deeplinkPath: parseNonBranchLink(wordmark.value) ?? ''})
        return
      }
      if (wordmark.value === selected?.value) return
      comesFrom.current = getSlideDirection({width: deviceInfo.width, wordmarks, oldValue: selected?.name, newValue: wordmark.name})
      void dispatch(setPersistentWordmark(wordmark))
    },
    [dispatch, saveDeepLink, selected, wordmarks],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies(selected): rows that are kept from an earlier visit are there at once
  useLayoutEffect(() => {
    if (!isThere || comesFrom.current === 0) return
    slide.setValue(comesFrom.current)
    comesFrom.current = 0
    startAnimationWithTiming(slide, {toValue: 0, duration: SLIDE_MS, useNativeDriver: true})
  }, [isThere, selected, slide])

  return {change, slide}
}
