import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {RANK_MARGIN} from '../cardSize'
import {Carousel} from './Carousel'
import {PlaceholderContentCard} from './PlaceholderContentCard'

const PLACEHOLDERS = [{id: 'first'}, {id: 'second'}, {id: 'third'}]
const drawCard = () => <PlaceholderContentCard />
const drawRankedCard = () => (
  <View style={styles.ranked}>
    <PlaceholderContentCard />
  </View>
)

type PlaceholderCarouselProps = {heading?: string; hasNumbers?: boolean; containerStyle?: StyleProp<ViewStyle>}

/** A row whose cards are on their way. */
export const PlaceholderCarousel = ({hasNumbers, ...row}: PlaceholderCarouselProps) => (
  <Carousel {...row} items={PLACEHOLDERS} renderItem={hasNumbers ? drawRankedCard : drawCard} />
)

const styles = StyleSheet.create({ranked: {paddingTop: RANK_MARGIN}})
