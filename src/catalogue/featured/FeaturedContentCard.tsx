import {memo} from 'react'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {FeaturedCuratedMixCard} from './FeaturedCuratedMixCard'
import {FeaturedEpisodeCard} from './FeaturedEpisodeCard'
import {FeaturedSeasonCard} from './FeaturedSeasonCard'
import {FeaturedSeriesCard} from './FeaturedSeriesCard'
import {type CardPlace, type FeaturedItem, selectionProperties} from './selection'

export type FeaturedCardProps = {
  item: FeaturedItem
  /** Called on a press, before the card navigates or plays. */
  trackEventCallback: () => void
  /** Renders a list row instead of a card. */
  forList?: boolean
}

export const FeaturedContentCard = memo(function FeaturedContentCard({
  item = {},
  forList = false,
  ...place
}: CardPlace & {item?: FeaturedItem; forList?: boolean}) {
  const card = {item, forList, trackEventCallback: () => trackEvent(EVENTS.HOME_ITEM_SELECTED, selectionProperties(item, place))}
  if (item.series) return <FeaturedSeriesCard {...card} />
  if (item.season) return <FeaturedSeasonCard {...card} />
  if (item.episode) return <FeaturedEpisodeCard {...card} />
  return <FeaturedCuratedMixCard {...card} />
})
