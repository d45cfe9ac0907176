import {type ImageStyle, type StyleProp, StyleSheet, View} from 'react-native'
import expandedBadge from '#/assets/images/bbadge-expanded.png'
import shortBadgeImage from '#/assets/images/bbadge-short.png'
import {getSeriesDescription} from '#/data/content/exclusivity'
import {isEpisodeExclusive} from '#/data/content/media'
import type {Episode, Season, Series} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {PROMO_BADGE_HEIGHT, PROMO_BADGE_WIDTH} from './badgeSize'

type PromoBadgeProps = {
  episode?: Partial<Episode> | null
  season?: Partial<Season> | null
  /** Whether the season is for Plus users only. */
  exclusiveSeason?: boolean | null
  series?: Partial<Series> | null
  shortBadge?: boolean
  textColor?: string
  /** For the badge of an episode or season. */
  promoBadgeStyle?: StyleProp<ImageStyle>
}

/** Marks Plus content. Plus users see it on shows only, not on episodes and seasons. */
export function PromoBadge({episode, season, exclusiveSeason, series, promoBadgeStyle, ...seriesProps}: PromoBadgeProps) {
  const isPlusUser = useIsEntitled()
  if (episode || season) {
    const isExclusive = episode ? isEpisodeExclusive({episode}) : exclusiveSeason
    if (!isExclusive || isPlusUser) return null
    return <Image local source={shortBadgeImage} resizeMode="contain" style={[styles.short, promoBadgeStyle]} testID="promo-badge" />
  }
  return series ? <SeriesBadge series={series} {...seriesProps} /> : null
}

type SeriesBadgeProps = Pick<PromoBadgeProps, 'shortBadge' | 'textColor'> & {series: Partial<Series>}

function SeriesBadge({series, shortBadge = false, textColor = colors.OffWhite}: SeriesBadgeProps) {
  const promoBadgeConfig = useAppSelector(state => state.config.promo_badge)
  const text = getSeriesDescription({series, promoBadgeConfig})
  if (!text) return null
  return (
    <View style={styles.row}>
      {shortBadge ? (
        <Image local source={shortBadgeImage} style={styles.short} testID="search-result-badge" />
      ) : (
        <Image local source={expandedBadge} style={styles.expanded} testID="expanded-b-badge" />
      )}
      <Text textStyle="badgeText" style={[styles.text, {color: textColor}]} numberOfLines={1}>
        {text}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', marginRight: 5},
  short: {width: PROMO_BADGE_WIDTH, height: PROMO_BADGE_HEIGHT, marginRight: 4},
  expanded: {width: 54, height: 18, marginRight: 4},
  text: {flexShrink: 1},
})
