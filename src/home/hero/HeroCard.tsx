import {memo, type Ref, useEffect, useImperativeHandle, useMemo} from 'react'
import {decode} from '#/core/text'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {ContentCollectionItem} from '#/data/content/records'
import {SCREEN_HERO_VIDEO_PLAYER, SCREEN_SHOW} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {useWaiting} from '#/design/useWaiting'
import type {CollectionValue, HeroInfo} from '#/home/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {navigateToPlayerWithEpisodeId, pauseForVideo} from '#/playback/player/entry'
import {HeroViewer} from './HeroViewer'
import {getHeroImage, getHeroInfo, getItemType, getSelectionProperties, getShowParams, getTitle, getTrailer} from './heroItem'
import {useTrailer} from './useTrailer'

/** Called on the active card when the page has stopped scrolling. */
export type HeroCardHandle = {stopVideo(): void; startAutoplayTimeout(): void}

type HeroCardProps = {
  ref?: Ref<HeroCardHandle>
  item: ContentCollectionItem
  /** Indexes start at 0. */
  carouselIndex: number
  shelfIndex: number
  isActive: boolean
  /** Whether to load the artwork, because the card is in view or next to it. */
  shouldPreload: boolean
  /** Use the new layout. */
  isNew: boolean
  setHeroInfo: CollectionValue['setHeroInfo']
  testID: string
}

/** A hero card. While active, it reports its content with `setHeroInfo`. */
export const HeroCard = memo(function HeroCard({ref, item, carouselIndex, shelfIndex, isActive, shouldPreload, isNew, setHeroInfo, testID}: HeroCardProps) {
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const {isWaiting, waitFor} = useWaiting()
  const heroImage = useMemo(() => getHeroImage(item), [item])

  const trailer = useTrailer({uri: getTrailer(item)?.uri, isActive})
  useImperativeHandle(ref, () => ({stopVideo: trailer.scrollAway, startAutoplayTimeout: trailer.countDown}))

  // As text, which stays the same when the server sends the item again because its episode was played.
  const heroInfo = JSON.stringify(getHeroInfo(item))
  useEffect(() => {
    const info: HeroInfo | null = isActive && JSON.parse(heroInfo)
    if (info) setHeroInfo(info)
  }, [isActive, heroInfo, setHeroInfo])

  const open = () => {
    const {episode, action} = item
    const position = {shelf_type: 'Hero', shelf_selection: shelfIndex + 1, position_on_shelf_selection: carouselIndex + 1}
    trackEvent(EVENTS.HOME_ITEM_SELECTED, {...getSelectionProperties(item), ...position})

    const showParams = getShowParams(item)
    if (showParams) return navigate(SCREEN_SHOW, showParams)
    if (episode?.id) return void waitFor(dispatch(navigateToPlayerWithEpisodeId({episodeID: episode.id})))
    void dispatch(pauseForVideo())
    navigate(SCREEN_HERO_VIDEO_PLAYER, {url: action?.destination, metadata: action?.metadata})
  }

  const label = decode(getTitle(item)) || item.ctaLabel || ''
  return (
    <HeroViewer
      heroImage={heroImage}
      isLoading={!shouldPreload}
      isActive={isActive}
      isNew={isNew}
      header={item.header || label}
      marketingTag={item.marketingTag ?? ''}
      ctaLabel={item.ctaLabel ?? undefined}
      accessibilityLabel={label}
      isWaiting={isWaiting}
      trailer={trailer}
      onCtaPress={getItemType(item) && open}
      testID={testID}
    />
  )
})
