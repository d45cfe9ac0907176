import {StyleSheet, View} from 'react-native'
import Animated, {type SharedValue, useAnimatedStyle} from 'react-native-reanimated'
import {AtmosButton} from '#/catalogue/AtmosButton'
import {deviceInfo} from '#/core/deviceInfo'
import {isAutomation} from '#/core/env'
import {episodeHasVideo} from '#/data/content/media'
import type {Series} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isVideoEnabled} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {generatePromoRowAccessibilityLabel} from '#/design/accessibility/labels'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {getEpisodesCount, getSeasonsCount} from './counts'
import {ExplicitBadgeFull, VideoBadge} from './episodes/badges'
import {FavoriteButton} from './follow/FavoriteButton'
import {overArtwork} from './gradients'
import {ZINDEX_OVERRIDE} from './layout'

type TopSectionProps = {series?: Series | null; height: number; opacity: SharedValue<number>}

/** The show's title, counts, badges and follow button, over its artwork. */
export function TopSection({series, height, opacity}: TopSectionProps) {
  const promoBadgeConfig = useAppSelector(state => state.config.promo_badge)
  const showsVideos = useAppSelector(isVideoEnabled)
  const isEntitled = useIsEntitled()
  const fadeStyle = useAnimatedStyle(() => ({opacity: opacity.value}))
  if (!series) return null

  const seasons = getSeasonsCount(series)
  const episodes = getEpisodesCount(series)
  const hasAtmos = series.mediaFeatureKeywords?.includes('atmos') && isEntitled && deviceInfo.isAtmosCompatible
  const label = generatePromoRowAccessibilityLabel({
    series,
    seasonCountDisplay: seasons,
    episodeCountDisplay: episodes,
    promoBadgeConfig: promoBadgeConfig,
    isEntitled,
  })
  return (
    <View style={[styles.block, {minHeight: height}]}>
      <Animated.View style={fadeStyle}>
        <View accessible={!isAutomation} accessibilityRole={AccessibilityRole.HEADER} style={styles.heading}>
          <Text textStyle="heading28White" style={styles.title} decodeXmlEntities testID="show-title">
            {series.title}
          </Text>
          <View accessible={!isAutomation} accessibilityLabel={label} style={styles.facts}>
            <PromoBadge series={series} textColor={colors.BadgeHighlight} />
            <DotSeparatedText
              elementOne={seasons}
              elementOneTestID="show-season-count"
              elementTwo={episodes}
              elementTwoTestID="show-episode-count"
              textStyle="bodyMuted14"
              overrideStyle={styles.count}
              overrideDotStyle={styles.dot}
            />
          </View>
        </View>
        {/* Outside the heading, which is one element for screen readers: one of the badges is a button. */}
        <View style={styles.badges}>
          {series.explicit && <ExplicitBadgeFull width={42} height={18} />}
          {showsVideos && episodeHasVideo({episode: {mediaFeatureKeywords: series.mediaFeatureKeywords}}) && <VideoBadge />}
          {hasAtmos && <AtmosButton />}
        </View>
        <FavoriteButton seriesID={series.id} series={series} seriesTitle={series.title} showTypes={series.genreKeywords} />
      </Animated.View>
    </View>
  )
}

const styles = StyleSheet.create({
  block: {justifyContent: 'flex-end', paddingHorizontal: 20, paddingBottom: 16, zIndex: ZINDEX_OVERRIDE},
  heading: {alignItems: 'center'},
  title: {...overArtwork, textAlign: 'center'},
  facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center', marginTop: 4},
  count: {...overArtwork, color: colors.PaleGrey},
  dot: {backgroundColor: colors.PaleGrey},
  badges: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, marginTop: 6, marginBottom: 12},
})
