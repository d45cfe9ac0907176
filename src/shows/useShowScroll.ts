import {useState} from 'react'
import {type LayoutChangeEvent, type ScrollView, useWindowDimensions} from 'react-native'
import {interpolate, useAnimatedReaction, useAnimatedRef, useAnimatedScrollHandler, useDerivedValue, useSharedValue} from 'react-native-reanimated'
import {scheduleOnRN} from 'react-native-worklets'
import {phone} from '#/platform/phone/phone'

/** Points over which the title fades before the tabs are pinned. */
const FADE_LENGTH = 200
const NOT_MEASURED = 100_000

/** Follows the page while it scrolls, frame by frame where the platform can. */
export function useShowScroll(headerInset: number) {
  const {width} = useWindowDimensions()
  const page = useAnimatedRef<ScrollView>()
  const offset = useSharedValue(0)
  /** Where the tabs stand in the page. */
  const pinOffset = useSharedValue(NOT_MEASURED)
  const [pageHeight, setPageHeight] = useState(0)
  const [isPinned, setPinned] = useState(false)
  const [toggleScrollTop, setToggleScrollTop] = useState(false)

  const onScroll = useAnimatedScrollHandler(({contentOffset}) => {
    offset.value = contentOffset.y
  })
  // What stands above the tabs may come and go without the listener scrolling.
  useAnimatedReaction(
    () => offset.value >= pinOffset.value,
    (pinned, before) => {
      if (pinned !== before) scheduleOnRN(setPinned, pinned)
    },
  )

  /** 0 at the top of the page, 1 where the tabs are about to be pinned. */
  const approach = useDerivedValue(() => {
    const end = pinOffset.value - headerInset
    return interpolate(offset.value, [end - FADE_LENGTH, end], [0, 1], 'clamp')
  })
  const titleOpacity = useDerivedValue(() => 1 - approach.value)
  // Once the tabs are pinned, nothing of it is left behind the bar above them.
  const artworkShift = useDerivedValue(() => (offset.value >= pinOffset.value ? -width : -Math.min(Math.max(offset.value, 0), width)))

  /** Sends the lists to their first row, and the page to an offset as soon as what is new on it has its place. */
  const scrollTo = (y: number, animated = true) => {
    setToggleScrollTop(toggled => !toggled)
    requestAnimationFrame(() => page.current?.scrollTo({y, animated}))
  }
  return {
    page,
    /** What can be seen of it at a time: 0 until it has been measured. */
    pageHeight,
    onPageLayout: ({nativeEvent}: LayoutChangeEvent) => setPageHeight(nativeEvent.layout.height),
    onScroll,
    isPinned,
    toggleScrollTop,
    approach,
    titleOpacity,
    artworkShift,
    /** Of what stands above the tabs; nothing does until the show is known. */
    onHeadLayout: ({nativeEvent}: LayoutChangeEvent) => {
      pinOffset.value = nativeEvent.layout.height || NOT_MEASURED
    },
    scrollToTop: () => scrollTo(0),
    /** Shows the beginning of another list; a page that is not scrolled stays where it is. */
    scrollToPin: () => {
      // A picker that closes gives back the focus, at which a browser breaks off a smooth scroll.
      if (isPinned) scrollTo(pinOffset.value, phone.nativeAnimations)
    },
  }
}
