import {CLOUDINARY_SERIES_CURATED_IMAGE_WIDTH, getSeriesImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {SCREEN_SHOW, TAB_CURATED_MIXES} from '#/data/screens'
import {generateCuratedMixAccessibilityLabel} from '#/design/accessibility/labels'
import {Text} from '#/design/Text'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {mixCount} from './counts'
import type {FeaturedCardProps} from './FeaturedContentCard'
import {FeaturedGridTile} from './FeaturedGridTile'
import {FeaturedListTile} from './FeaturedListTile'
import {Playlist} from './Playlist'

export function FeaturedCuratedMixCard({item: {curatedMix}, trackEventCallback, forList = false}: FeaturedCardProps) {
  const {navigate} = useBrimolaNavigation()
  if (!curatedMix) return null

  const tile = {
    title: curatedMix.title ?? '',
    imageSource: getSeriesImage({
      series: {images: curatedMix.images},
      width: IMAGE_STANDARD_SIZES.SMALL,
      cloudinaryWidth: CLOUDINARY_SERIES_CURATED_IMAGE_WIDTH,
    }),
    onPress: () => {
      trackEventCallback()
      const seriesID = curatedMix.curatedMixSeries?.items?.[0]?.seriesId
      navigate(SCREEN_SHOW, {seriesID, defaultTabIndex: TAB_CURATED_MIXES, curatedMixId: curatedMix.id})
    },
  }
  const countDisplay = mixCount(curatedMix)
  if (forList) return <FeaturedListTile {...tile} countDisplay={countDisplay} />
  return (
    <FeaturedGridTile {...tile} accessibilityLabel={generateCuratedMixAccessibilityLabel({curatedMix})} testID="featured-content-card-curated-mix">
      <Text textStyle="bodyMuted12" maxFontSizeMultiplier={1.25} testID="featured-curatedmix-episodes">
        {countDisplay}
      </Text>
      <Playlist />
    </FeaturedGridTile>
  )
}
