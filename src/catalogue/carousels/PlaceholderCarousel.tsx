import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {RANK_MARGIN} from '../cardSize'
import {Carousel} from './Carousel'
import {PlaceholderContentCard} from './PlaceholderContentCard'

const PLACEHOLDERS = [{id: 'first'}, {id: 'second'}, {id: 'third'}]
const renderCard = () => <PlaceholderContentCard />
const renderRankedCard = () => (
  <View style={styles.ranked}>
    <PlaceholderContentCard />
  </View>
)

type PlaceholderCarouselProps = {heading?: string; hasNumbers?: boolean; containerStyle?: StyleProp<ViewStyle>}

/** Skeleton of a carousel, while its cards are loading. */
export const PlaceholderCarousel = ({hasNumbers, ...row}: PlaceholderCarouselProps) => (
  <Carousel {...row} items={PLACEHOLDERS} renderItem={hasNumbers ? renderRankedCard : renderCard} />
)

const styles = StyleSheet.create({ranked: {paddingTop: RANK_MARGIN}})
