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
  /** The page has come to rest at this offset. */
  startOrStopVideosBasedOnScrollPosition(rest: {yPosition: number}): void
}

type HeroCarouselProps = {
  ref?: Ref<HeroCarouselHandle>
  items: ContentCollectionItem[]
  /** From 0. */
  rowIndex: number
}

const ignoreRest = () => undefined

/** The large cards at the top of a home page, one at a time. */
export function HeroCarousel({ref, items, rowIndex}: HeroCarouselProps) {
  const {setHeroInfo} = useContext(CollectionContext)
  const isInFront = useAppSelector(state => state.screen.appState === 'active')
  const isNew = useFlags(shouldUseNewHeroStructure) === true
  const {totalCardWidth, innerCardWidth, margin, endMargin} = getCardMeasurements(isNew)
  const [activeIndex, setActiveIndex] = useState(0)
  const [scrollX] = useState(() => new Animated.Value(0))
  const snap = useSnap({interval: totalCardWidth, align: isNew ? 'center' : 'start', onRest: ignoreRest})
  const lastIndex = items.length - 1
  const activeCard = useRef<HeroCardHandle>(null)
  useImperativeHandle(ref, () => ({
    startOrStopVideosBasedOnScrollPosition({yPosition}) {
      if (yPosition > innerCardWidth) activeCard.current?.stopVideo()
      else activeCard.current?.startAutoplayTimeout()
    },
  }))

  const followScroll = useMemo(() => {
    const follow = Animated.event([{nativeEvent: {contentOffset: {x: scrollX}}}], {
      useNativeDriver: phone.nativeAnimations,
      listener: ({nativeEvent}: NativeSyntheticEvent<NativeScrollEvent>) => {
        const index = Math.min(Math.max(Math.round(nativeEvent.contentOffset.x / totalCardWidth), 0), lastIndex)
        setActiveIndex(I18nManager.isRTL ? lastIndex - index : index)
      },
    })
    // A browser says of a row that another page hides that it stands at its beginning.
    const followShown = (event: NativeSyntheticEvent<NativeScrollEvent>) => event.nativeEvent.layoutMeasurement.width > 0 && follow(event)
    return phone.nativeAnimations ? follow : followShown
  }, [scrollX, totalCardWidth, lastIndex])
  if (items.length === 0) return null

  const preloaded = isNew ? 2 : 1
  return (
    <View style={{width: getRowWidth(), alignSelf: 'center'}}>
      <Animated.ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={followScroll}
        importantForAccessibility={ImportantForAccessibility.YES}
        // The last card comes to rest like the first one.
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
              isActive={isInFront && index === activeIndex}
              shouldPreload={Math.abs(index - activeIndex) <= preloaded}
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
