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
