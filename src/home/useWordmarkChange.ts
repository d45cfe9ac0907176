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

/** Selects another home page, or opens the deep link of a wordmark. The new rows slide in from the side of its logo, once `hasRows` is true. */
export function useWordmarkChange(hasRows: boolean) {
  const dispatch = useAppDispatch()
  const {saveDeepLink} = useContext(DeeplinkContext)
  const selected = useAppSelector(state => state.wordmark.selectedWordmark)
  const wordmarks = useAppSelector(state => state.config.wordmark_list)
  const [slide] = useState(() => new Animated.Value(0))
  const slideFrom = useRef(0)

  const change = useCallback(
    (wordmark: Wordmark) => {
      if (wordmark.type === WORDMARK_TYPE_DEEPLINK) {
        trackEvent(EVENTS.WORDMARK_SELECTOR_WORDMARK_CTA, {screen_name: SCREEN_HOME, item_selected: wordmark.name})
        saveDeepLink({deeplinkPath: parseNonBranchLink(wordmark.value) ?? ''})
        return
      }
      if (wordmark.value === selected?.value) return
      slideFrom.current = getSlideDirection({width: deviceInfo.width, wordmarks, oldValue: selected?.name, newValue: wordmark.name})
      void dispatch(setPersistentWordmark(wordmark))
    },
    [dispatch, saveDeepLink, selected, wordmarks],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies(selected): cached rows are there at once, so `hasRows` does not change
  useLayoutEffect(() => {
    if (!hasRows || slideFrom.current === 0) return
    slide.setValue(slideFrom.current)
    slideFrom.current = 0
    startAnimationWithTiming(slide, {toValue: 0, duration: SLIDE_MS, useNativeDriver: true})
  }, [hasRows, selected, slide])

  return {change, slide}
}
