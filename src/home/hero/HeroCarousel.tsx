import {type Ref, useContext, useImperativeHandle, useMemo, useRef, useState} from 'react'
import {Animated, I18nManager, type NativeScrollEvent, type NativeSyntheticEvent, View} from 'react-native'
import type {ContentCollectionItem} from '#/data/content/records'
import {shouldUseNewHeroStructure, useFlags} from '#/data/featureFlags'
import {useAppSelector} from '#/data/store/hooks'
import {ImportantForAccessibility} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {CollectionContext} from '#/home/contexts'
import {phone} from '#/platform/phone/phone'
import {useSnap} from '#/platform/scrolling/snap'
import {HeroCard, type HeroCardHandle} from './HeroCard'
import {getCardMeasurements, getRowWidth} from './measurements'
import {SlidingDot} from './SlidingDot'

export type HeroCarouselHandle = {
  /** Called when the page has stopped scrolling, with its offset. */
  startOrStopVideosBasedOnScrollPosition(rest: {yPosition: number}): void
}

type HeroCarouselProps = {
  ref?: Ref<HeroCarouselHandle>
  items: ContentCollectionItem[]
  /** Index on the screen. */
  rowIndex: number
}

const noop = () => undefined

/** The large cards at the top of a home page, with one card per snap position. */
export function HeroCarousel({ref, items, rowIndex}: HeroCarouselProps) {
  const {setHeroInfo} = useContext(CollectionContext)
  const isForeground = useAppSelector(state => state.screen.appState === 'active')
  const isNew = useFlags(shouldUseNewHeroStructure) === true
  const {totalCardWidth, innerCardWidth, margin, endMargin} = getCardMeasurements(isNew)
  const [activeIndex, setActiveIndex] = useState(0)
  const [scrollX] = useState(() => new Animated.Value(0))
  const snap = useSnap({interval: totalCardWidth, align: isNew ? 'center' : 'start', onRest: noop})
  const lastIndex = items.length - 1
  const activeCard = useRef<HeroCardHandle>(null)
  useImperativeHandle(ref, () => ({
    startOrStopVideosBasedOnScrollPosition({yPosition}) {
      if (yPosition > innerCardWidth) activeCard.current?.stopVideo()
      else activeCard.current?.startAutoplayTimeout()
    },
  }))

  const onScroll = useMemo(() => {
    const handleScroll = Animated.event([{nativeEvent: {contentOffset: {x: scrollX}}}], {
      useNativeDriver: phone.nativeAnimations,
      listener: ({nativeEvent}: NativeSyntheticEvent<NativeScrollEvent>) => {
        const index = Math.min(Math.max(Math.round(nativeEvent.contentOffset.x / totalCardWidth), 0), lastIndex)
        setActiveIndex(I18nManager.isRTL ? lastIndex - index : index)
      },
    })
    // When another screen hides the row, a browser reports a width and an offset of 0.
    const handleVisibleScroll = (event: NativeSyntheticEvent<NativeScrollEvent>) => event.nativeEvent.layoutMeasurement.width > 0 && handleScroll(event)
    return phone.nativeAnimations ? handleScroll : handleVisibleScroll
  }, [scrollX, totalCardWidth, lastIndex])
  if (items.length === 0) return null

  const preloadDistance = isNew ? 2 : 1
  return (
    <View style={{width: getRowWidth(), alignSelf: 'center'}}>
      <Animated.ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={onScroll}
        importantForAccessibility={ImportantForAccessibility.YES}
        // Lets the last card snap to the same position as the others.
        contentContainerStyle={{paddingRight: 2 * (endMargin - margin)}}
        {...snap.list}
      >
        {items.map((item, index) => (
          <View key={item.id} style={[{width: totalCardWidth, paddingLeft: endMargin}, snap.item]}>
            <HeroCard
              ref={index === activeIndex ? activeCard : undefined}
              item={item}
              carouselIndex={index}
              shelfIndex={rowIndex}
              isActive={isForeground && index === activeIndex}
              shouldPreload={Math.abs(index - activeIndex) <= preloadDistance}
              isNew={isNew}
              setHeroInfo={setHeroInfo}
              testID={`hero-carousel-${index}`}
            />
          </View>
        ))}
      </Animated.ScrollView>
      <View style={{paddingBottom: isNew ? 18 : 24}}>
        <SlidingDot
          scrollX={scrollX}
          data={items}
          totalCardWidth={totalCardWidth}
          dotSize={8}
          spaceBetween={8}
          color={colors.SlidingDots}
          activeIndex={activeIndex}
        />
      </View>
    </View>
  )
}
