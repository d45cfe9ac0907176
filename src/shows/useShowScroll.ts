import {useState} from 'react'
import {type LayoutChangeEvent, type ScrollView, useWindowDimensions} from 'react-native'
import {interpolate, useAnimatedReaction, useAnimatedRef, useAnimatedScrollHandler, useDerivedValue, useSharedValue} from 'react-native-reanimated'
import {scheduleOnRN} from 'react-native-worklets'
import {phone} from '#/platform/phone/phone'

/** The title fades out over this distance before the tabs are pinned. */
const FADE_LENGTH = 200
const NOT_MEASURED = 100_000

/** Scroll state and animations of the show page. They run on the UI thread where possible. */
export function useShowScroll(headerInset: number) {
  const {width} = useWindowDimensions()
  const page = useAnimatedRef<ScrollView>()
  const offset = useSharedValue(0)
  /** Scroll offset at which the tabs are pinned. */
  const pinOffset = useSharedValue(NOT_MEASURED)
  const [pageHeight, setPageHeight] = useState(0)
  const [isPinned, setPinned] = useState(false)
  const [toggleScrollTop, setToggleScrollTop] = useState(false)

  const onScroll = useAnimatedScrollHandler(({contentOffset}) => {
    offset.value = contentOffset.y
  })
  // Also depends on `pinOffset`, as content above the tabs can appear or disappear without scrolling.
  useAnimatedReaction(
    () => offset.value >= pinOffset.value,
    (pinned, before) => {
      if (pinned !== before) scheduleOnRN(setPinned, pinned)
    },
  )

  /** From 0 to 1 while the page scrolls to the point where the tabs are pinned. */
  const approach = useDerivedValue(() => {
    const end = pinOffset.value - headerInset
    return interpolate(offset.value, [end - FADE_LENGTH, end], [0, 1], 'clamp')
  })
  const titleOpacity = useDerivedValue(() => 1 - approach.value)
  // Once the tabs are pinned, move the artwork out of view completely, so that it does not show behind the header bar.
  const artworkShift = useDerivedValue(() => (offset.value >= pinOffset.value ? -width : -Math.min(Math.max(offset.value, 0), width)))

  /** Scrolls the lists to the top, and the page to an offset after the next layout. */
  const scrollTo = (y: number, animated = true) => {
    setToggleScrollTop(toggled => !toggled)
    requestAnimationFrame(() => page.current?.scrollTo({y, animated}))
  }
  return {
    page,
    /** Visible height; 0 until measured. */
    pageHeight,
    onPageLayout: ({nativeEvent}: LayoutChangeEvent) => setPageHeight(nativeEvent.layout.height),
    onScroll,
    isPinned,
    toggleScrollTop,
    approach,
    titleOpacity,
    artworkShift,
    /** For the content above the tabs, which is empty until the show has loaded. */
    onHeadLayout: ({nativeEvent}: LayoutChangeEvent) => {
      pinOffset.value = nativeEvent.layout.height || NOT_MEASURED
    },
    scrollToTop: () => scrollTo(0),
    /** Scrolls to the top of the list if the tabs are pinned. */
    scrollToPin: () => {
      // No animation in browsers: closing a picker restores the focus, which interrupts smooth scrolling.
      if (isPinned) scrollTo(pinOffset.value, phone.nativeAnimations)
    },
  }
}
