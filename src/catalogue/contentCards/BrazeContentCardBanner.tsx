import {Image} from '#/design/primitives/Image'
import {type CardViewProps, fitHeight} from './cardView'
import {calculateContentCardHeight} from './contentCards'

/** A card that is only an image. */
export const BrazeContentCardBanner = ({card, width}: CardViewProps) => (
  <Image source={{uri: card.image}} style={{width, height: fitHeight(calculateContentCardHeight(card), width), borderRadius: 4}} />
)
