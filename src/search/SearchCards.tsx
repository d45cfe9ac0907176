import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'

const filter = {screen: CONTENT_CARD_PLACEMENT.SEARCH}

/** The promotional cards of the search screen. */
export function SearchCards(margins: {marginHorizontal?: number; bottomMargin?: number}) {
  const {cards, height} = useBrazeContentCardRow(filter)
  return <BrazeContentCardsCarousel contentCards={cards} height={height} order={1} {...margins} />
}
