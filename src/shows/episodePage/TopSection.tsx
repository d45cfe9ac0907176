import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {DateAndLength} from '#/catalogue/DateAndLength'
import {getDownloadedEpisodePath, getSeriesImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {overArtwork, TopGradientLayer} from '../gradients'

const numbered = (word: string, number?: number | null) => (number ? `${word} ${number}` : null)

/** The episode's title, number, date and duration, over the show's artwork. */
export function TopSection({episode}: {episode: Episode}) {
  const {width} = useWindowDimensions()
  const {series} = episode
  // Offline, use the downloaded artwork.
  const storedPath = useAppSelector(state =>
    isOffline(state) ? getDownloadedEpisodePath({episodeID: episode.id, downloadedEpisodes: state.downloads.downloadedEpisodes}) : undefined,
  )
  const artwork = storedPath ? {uri: `file://${storedPath}`} : getSeriesImage({series, width: IMAGE_STANDARD_SIZES.MEDIUM})
  if (!series) return <View style={styles.withoutShow} />
  return (
    <View style={[styles.block, {minHeight: width}]}>
      <View style={[styles.artwork, {height: width}]}>
        <Image source={artwork} style={StyleSheet.absoluteFill} />
        <TopGradientLayer height={width} color={colors.Holly} />
      </View>
      <Text textStyle="body14" numberOfLines={2} style={styles.centred} decodeXmlEntities>
        {series.title}
      </Text>
      <Text textStyle="heading28" style={styles.centred} accessibilityRole={AccessibilityRole.HEADER} decodeXmlEntities testID="episode-details-title">
        {episode.title}
      </Text>
      <View style={styles.place}>
        <PromoBadge episode={episode} />
        <DotSeparatedText
          elementOne={numbered('Season', episode.season?.seasonNumber)}
          elementOneTestID="episode-details-season-number"
          elementTwo={numbered('Episode', episode.episodeNumber)}
          elementTwoTestID="episode-details-episode-number"
          textStyle="bodyMuted14"
          overrideStyle={overArtwork}
        />
      </View>
      <DateAndLength episode={episode} dateTestID="episode-details-release-date" lengthTestID="episode-details-duration" style={styles.facts} />
    </View>
  )
}

const styles = StyleSheet.create({
  // Leaves room for the header's buttons.
  withoutShow: {height: 100},
  block: {justifyContent: 'flex-end', alignItems: 'center', paddingTop: 100, paddingHorizontal: 20, paddingBottom: 28, backgroundColor: colors.Holly},
  artwork: {position: 'absolute', top: 0, left: 0, right: 0},
  centred: {...overArtwork, textAlign: 'center'},
  place: {flexDirection: 'row', alignItems: 'center'},
  facts: {marginVertical: 10},
})
