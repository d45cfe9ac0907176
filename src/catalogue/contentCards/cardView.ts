import type {ViewStyle} from 'react-native'
import type {ContentCard} from '#/data/store/slices/brazeContentCards'
import {colors} from '#/design/tokens/colors'

/** `width` excludes the card's padding. */
export type CardViewProps = {card: ContentCard; width: number}

/** Style of the box behind a card's text. */
export const getBox = ({extras}: ContentCard, width: number, height: number): ViewStyle => ({
  width,
  height,
  backgroundColor: extras.backgroundColor ?? colors.PrimaryBackground,
  borderRadius: 4,
  overflow: 'hidden',
})

/** Images are made for this card width. On narrower phones they keep their aspect ratio, so that text in them is not cut off. */
const DESIGN_WIDTH = 350
export const fitHeight = (height: number, width: number): number => height * Math.min(1, width / DESIGN_WIDTH)
