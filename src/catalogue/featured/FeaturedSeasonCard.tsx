import {StyleSheet, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {CLOUDINARY_FEATURED_SEASON_IMAGE_WIDTH, getSeasonImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {SCREEN_SHOW} from '#/data/screens'
import {generateSeasonAccessibilityLabel} from '#/design/accessibility/labels'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Text} from '#/design/Text'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {seasonCount} from './counts'
import type {FeaturedCardProps} from './FeaturedContentCard'
import {FeaturedGridTile} from './FeaturedGridTile'
import {FeaturedListTile} from './FeaturedListTile'

export function FeaturedSeasonCard({item: {season, exclusiveSeason}, trackEventCallback, forList = false}: FeaturedCardProps) {
  const {navigate} = useBrimolaNavigation()
  if (!season) return null

  const {series} = season
  const tile = {
    title: season.title ?? '',
    imageSource: getSeasonImage({
      season,
      series,
      width: IMAGE_STANDARD_SIZES.SMALL,
      cloudinaryWidth: CLOUDINARY_FEATURED_SEASON_IMAGE_WIDTH,
    }),
    onPress: () => {
      trackEventCallback()
      navigate(SCREEN_SHOW, {seriesID: season.seriesID ?? series?.id, selectedSeason: season.id, series})
    },
  }
  const countDisplay = seasonCount(season)
  if (forList) return <FeaturedListTile {...tile} countDisplay={countDisplay} />
  return (
    <FeaturedGridTile {...tile} accessible={!isAutomation} accessibilityLabel={generateSeasonAccessibilityLabel({season})} testID="feature-content-card-season">
      <View style={styles.facts}>
        <PromoBadge season={season} exclusiveSeason={exclusiveSeason} shortBadge />
        <Text textStyle="bodyMuted12" maxFontSizeMultiplier={1.25} testID="featured-season-episodes">
          {countDisplay}
        </Text>
      </View>
    </FeaturedGridTile>
  )
}

const styles = StyleSheet.create({facts: {flexDirection: 'row', alignItems: 'center'}})
