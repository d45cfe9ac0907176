import {Image} from '#/design/primitives/Image'
import {calculateContentCardHeight} from '#/home/cards/contentCards'
import type {CardViewProps} from './cardView'

/** A picture that says everything. */
export const BrazeContentCardBanner = ({card, width}: CardViewProps) => (
  <Image source={{uri: card.image}} style={{width, height: calculateContentCardHeight(card), borderRadius: 4}} />
)
