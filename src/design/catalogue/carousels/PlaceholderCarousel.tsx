import type {StyleProp, ViewStyle} from 'react-native'
import {Carousel} from './Carousel'
import {PlaceholderContentCard} from './PlaceholderContentCard'

const PLACEHOLDERS = [{id: 'first'}, {id: 'second'}, {id: 'third'}]
const drawCard = () => <PlaceholderContentCard />

/** A row whose cards are on their way. */
export const PlaceholderCarousel = (row: {heading?: string; containerStyle?: StyleProp<ViewStyle>}) => (
  <Carousel {...row} items={PLACEHOLDERS} renderItem={drawCard} />
)
