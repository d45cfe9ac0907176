import {type Ref, useEffect, useImperativeHandle, useMemo} from 'react'
import {memo} from '#/core/memo'
import {decode} from '#/core/text'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {ContentCollectionItem} from '#/data/content/records'
import {SCREEN_HERO_VIDEO_PLAYER, SCREEN_SHOW} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {useWaiting} from '#/design/useWaiting'
import type {CollectionValue} from '#/home/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {makeWayForFilm, navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import {HeroViewer} from './HeroViewer'
import {getHeroImage, getHeroInfo, getItemType, getSelectionProperties, getShowParams, getTitle, getTrailer} from './heroItem'
import {useTrailer} from './useTrailer'

/** What the end of a vertical scroll does to the card in front. */
export type HeroCardHandle = {stopVideo(): void; startAutoplayTimeout(): void}

type HeroCardProps = {
  ref?: Ref<HeroCardHandle>
  item: ContentCollectionItem
  /** Positions count from 0. */
  carouselIndex: number
  shelfIndex: number
  isActive: boolean
  /** The artwork is wanted: the card is in view or near it. */
  shouldPreload: boolean
  /** The newer layout, which all cards take on at once. */
  isNew: boolean
  setHeroInfo: CollectionValue['setHeroInfo']
  testID: string
}

/** One large card: what it shows is reported while it is in front, and its button opens it. */
export const HeroCard = memo(function HeroCard({ref, item, carouselIndex, shelfIndex, isActive, shouldPreload, isNew, setHeroInfo, testID}: HeroCardProps) {
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const {isWaiting, waitFor} = useWaiting()
  const heroImage = useMemo(() => getHeroImage(item), [item])

  const trailer = useTrailer({uri: getTrailer(item)?.uri, isActive})
  useImperativeHandle(ref, () => ({stopVideo: trailer.scrollAway, startAutoplayTimeout: trailer.countDown}))

  useEffect(() => {
    const heroInfo = isActive && getHeroInfo(item)
    if (heroInfo) setHeroInfo(heroInfo)
  }, [isActive, item, setHeroInfo])

  const open = () => {
    const {episode, action} = item
    const place = {shelf_type: 'Hero', shelf_selection: shelfIndex + 1, position_on_shelf_selection: carouselIndex + 1}
    trackEvent(EVENTS.HOME_ITEM_SELECTED, {...getSelectionProperties(item), ...place})

    const showParams = getShowParams(item)
    if (showParams) return navigate(SCREEN_SHOW, showParams)
    if (episode?.id) return void waitFor(dispatch(navigateToPlayerWithEpisodeId({episodeID: episode.id})))
    void dispatch(makeWayForFilm())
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
