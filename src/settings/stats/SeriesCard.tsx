/*
 * Draws a row with a show's artwork and, beside it, a heading above the show's title. With a show
 * the full row appears; without one the caller decides between the same row holding an image
 * without a source and nothing at all. Both variants take the same style overrides and share one
 * style sheet, so a placeholder keeps the artwork's size.
 */
import {type ImageStyle, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useCloudinaryID} from '#/core/hooks/useCloudinaryID'
import {getSeriesImage} from '#/data/content/artwork'
import type {Series} from '#/data/content/records'
import {Image} from '#/design/primitives/Image'
import {StatText} from './StatText'

/**
 * Three times the 88 points at which the artwork is drawn, which gives one image pixel for each
 * pixel of a 3x screen. Change it together with the artwork style.
 */
const ARTWORK_WIDTH = 264

type Frame = {containerStyle?: StyleProp<ViewStyle>; imageStyle?: StyleProp<ImageStyle>}

type SeriesCardProps = Frame & {
  item?: Partial<Series> | null
  cardTitle?: string
  hideTitle?: boolean
  /** Without a show there is a card all the same. */
  useEmptyCards?: boolean
}

export function SeriesCard({item, cardTitle, hideTitle = false, useEmptyCards, containerStyle, imageStyle}: SeriesCardProps) {
  // Must stay above the early return, because React needs the same hooks to run on each render,
  // with or without a show.
  const cloudinaryID = useCloudinaryID()
  if (!item) return useEmptyCards ? <EmptySeriesCard containerStyle={containerStyle} imageStyle={imageStyle} /> : null
  const image = getSeriesImage({series: item, width: ARTWORK_WIDTH, cloudinaryID})
  return (
    <View style={[styles.card, containerStyle]}>
      <Image source={image} style={[styles.artwork, imageStyle]} accessibilityLabel={item.title ?? ''} />
      {!hideTitle && (
        <View style={styles.titles}>
          <StatText textStyle="card16">{cardTitle}</StatText>
          <StatText textStyle="body16" decodeXmlEntities>
            {item.title}
          </StatText>
        </View>
      )}
    </View>
  )
}

const EmptySeriesCard = ({containerStyle, imageStyle}: Frame) => (
  <View style={[styles.card, containerStyle]}>
    <Image style={[styles.artwork, imageStyle]} />
  </View>
)

const styles = StyleSheet.create({
  card: {flexDirection: 'row', alignItems: 'center', gap: 15},
  artwork: {width: 88, height: 88, borderRadius: 4},
  titles: {flex: 1},
})
