import type {ViewStyle} from 'react-native'
import type {ContentCard} from '#/data/store/slices/brazeContentCards'
import {colors} from '#/design/tokens/colors'

/** `width` is that of the card's content. */
export type CardViewProps = {card: ContentCard; width: number}

/** The ground on which a card's texts stand. */
export const getBox = ({extras}: ContentCard, width: number, height: number): ViewStyle => ({
  width,
  height,
  backgroundColor: extras.backgroundColor ?? colors.PrimaryBackground,
  borderRadius: 4,
  overflow: 'hidden',
})

/** Pictures are made for a card of an ordinary phone. On a narrower one they keep their shape, or their words would be cut off. */
const ORDINARY_WIDTH = 350
export const fitHeight = (height: number, width: number): number => height * Math.min(1, width / ORDINARY_WIDTH)
