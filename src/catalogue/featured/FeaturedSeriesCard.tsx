import {useMemo} from 'react'
import {CLOUDINARY_FEATURED_SERIES_CARD_IMAGE_WIDTH, getSeriesImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {SCREEN_SHOW} from '#/data/screens'
import {generateSeriesAccessibilityLabel} from '#/design/accessibility/labels'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Text} from '#/design/Text'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {seriesCount} from './counts'
import type {FeaturedCardProps} from './FeaturedContentCard'
import {FeaturedGridTile} from './FeaturedGridTile'
import {FeaturedListTile} from './FeaturedListTile'

export function FeaturedSeriesCard({item: {series}, trackEventCallback, forList = false}: FeaturedCardProps) {
  const {navigate} = useBrimolaNavigation()
  const accessibilityLabel = useMemo(() => generateSeriesAccessibilityLabel({series}), [series])
  if (!series) return null

  const tile = {
    title: series.title ?? '',
    imageSource: getSeriesImage({
      series,
      width: IMAGE_STANDARD_SIZES.SMALL,
      cloudinaryWidth: CLOUDINARY_FEATURED_SERIES_CARD_IMAGE_WIDTH,
    }),
    onPress: () => {
      trackEventCallback()
      navigate(SCREEN_SHOW, {seriesID: series.id})
    },
  }
  const countDisplay = seriesCount(series)
  if (forList) return <FeaturedListTile {...tile} countDisplay={countDisplay} series={series} />
  return (
    <FeaturedGridTile {...tile} accessibilityLabel={accessibilityLabel} testID="Featured Series Content Card">
      <PromoBadge series={series} shortBadge />
      <Text textStyle="bodyMuted12" maxFontSizeMultiplier={1.25} testID="featured-series-episodes">
        {countDisplay}
      </Text>
    </FeaturedGridTile>
  )
}
